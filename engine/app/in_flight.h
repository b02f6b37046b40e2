// An exchange with the outside is under way. A simulated frame does not begin while a token exists, so that game time
// never runs on past an answer that is only slow by the wall clock. Give it back after the done flag is written.
#pragma once
#include <string>
#include <vector>

namespace engine {

class InFlight {
public:
    InFlight() = default;
    explicit InFlight(std::string what); // for the list that is printed when a run stands still
    InFlight(InFlight&& other) noexcept;
    InFlight& operator=(InFlight&& other) noexcept;
    ~InFlight() { Done(); }
    void Done();

    static std::vector<std::string> Open();
    // Waits until nothing is under way. Throws after 30 s of wall time, with the list.
    static void WaitForAll();
    // Lets simulated frames go on in spite of open tokens: for tests of time-outs.
    static void LetTimeRun(bool run);

private:
    unsigned m_id = 0;
};

} // namespace engine
