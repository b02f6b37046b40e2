// The words behind a command. "Quoted words" may hold blanks; inside them \" and \\ stand for themselves.
#pragma once
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

class CommandError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Arguments {
public:
    explicit Arguments(std::string_view line) : m_rest(line) { Trim(); }

    bool IsEmpty() const { return m_rest.empty(); }
    bool Take(std::string_view word); // the next word, if it is this one
    // Each throws CommandError with the given name of what is missing or wrong.
    std::string Word(std::string_view name);
    double Number(std::string_view name);
    int Integer(std::string_view name);
    std::string Rest(); // all that is left, as it stands; one quoted word comes without its quotes
    void End() const;   // throws when anything is left

private:
    void Trim();
    std::string_view m_rest;
};

} // namespace engine
