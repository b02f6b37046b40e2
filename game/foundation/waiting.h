// Waiting: says what a routine waits for, for as long as it lives. A hang can then be read off, in a test, by drive or in
// the log: a wait that takes too long is told there once.
//
//     {
//         Waiting waiting("the zone to be loaded");
//         co_await Until(isLoaded);
//     }
#pragma once
#include "game/namespaces.h"

namespace Krell {

class Waiting {
public:
    static constexpr double Long = 15; // real seconds; a wait for the player may take as long as he likes
    enum class For { Game, Player };

    explicit Waiting(std::string what, For whom = For::Game);
    ~Waiting();
    Waiting(const Waiting&) = delete;

    static std::vector<std::string> List(); // "the zone to be loaded (3.2 s)", the oldest first
    static void TellLongOnes();             // once a frame

private:
    uint64_t m_number;
};

} // namespace Krell
