#include "engine/driver/conditions.h"
#include "engine/driver/members.h"
#include "engine/log/trace.h"

namespace engine {

ConditionKind::ConditionKind(std::string_view word, Condition (*make)(Driver&, std::string))
    : word(word), make(make), next(first)
{
    first = this;
}

namespace {
const ConditionKind s_kinds[] = {
    {"scene", [](Driver&, std::string name) { return Condition([name] { return bool(Scenes::Find(name)); }); }},
    {"object",
     [](Driver&, std::string path) {
         return Condition([path] {
             auto object = FindObjectByPath(path);
             return object && object->IsActive();
         });
     }},
    {"trace",
     [](Driver& driver, std::string text) {
         return Condition([&driver, text] {
             auto& entries = Trace::Entries();
             for (size_t i = driver.traceSeen; i < entries.size(); ++i)
                 if ((entries[i].kind + " " + entries[i].text).find(text) != text.npos) {
                     driver.traceSeen = i + 1;
                     return true;
                 }
             return false;
         });
     }},
    {"quit", [](Driver& driver, std::string) { return Condition([&driver] { return !driver.IsRunning(); }); }},
};

bool Holds(const Json& value, std::string_view sign, const Json& wanted)
{
    if (sign.empty())
        return value.is_number() ? value != 0 : value.is_boolean() ? value == true : !value.is_null() && !value.empty();
    if (sign == "=" || sign == "==") return value == wanted;
    if (sign == "!=") return value != wanted;
    if (value.is_null()) return false;
    return sign == "<"    ? value < wanted
           : sign == ">"  ? value > wanted
           : sign == "<=" ? value <= wanted
                          : value >= wanted;
}
} // namespace

Condition ReadCondition(Driver& driver, Arguments& arguments)
{
    auto first = arguments.Word("a condition");
    std::vector<std::string> words;
    while (!arguments.Take("within")) words.push_back(arguments.Word("within SECONDS"));

    std::string text;
    for (auto& word : words) text += (text.empty() ? "" : " ") + word;
    for (auto* kind = ConditionKind::first; kind; kind = kind->next)
        if (kind->word == first) return kind->make(driver, text);

    std::string sign = words.empty() ? "" : words[0];
    if (!sign.empty() && std::string_view(" = == != < > <= >= ").find(" " + sign + " ") == std::string_view::npos)
        throw CommandError("No comparison: " + text);
    auto wantedText = sign.empty() ? "" : text.substr(std::min(sign.size() + 1, text.size()));
    Json wanted = ParseJson(wantedText).value_or(wantedText);
    return [&driver, first, sign, wanted] {
        try {
            return Holds(ReadMember(driver, first), sign, wanted);
        } catch (const CommandError&) {
            return false; // what it reads may come later
        }
    };
}

} // namespace engine
