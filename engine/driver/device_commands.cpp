// Commands that read the game, its trace and its log, and those that stand for the phone around it.
#include "engine/base/text.h"
#include "engine/bridge/bridge.h"
#include "engine/device/device.h"
#include "engine/driver/members.h"
#include "engine/log/trace.h"

namespace engine {

namespace {
Json Read(Driver& driver, Arguments& arguments) { return ReadMember(driver, arguments.Word("PATH")); }

Json ReadTrace(Driver&, Arguments& arguments)
{
    auto kind = arguments.IsEmpty() ? std::string() : arguments.Word("KIND");
    std::vector<std::string> lines;
    for (auto& entry : Trace::Entries())
        if (kind.empty() || entry.kind == kind)
            lines.push_back(std::to_string(entry.frame) + " " + entry.kind + " " + entry.text);
    return lines;
}

Json Errors(Driver& driver, Arguments& arguments)
{
    if (arguments.Take("none")) {
        if (!driver.errors.empty()) {
            std::string all;
            for (auto& error : driver.errors) all += "\n  " + error;
            throw CommandError("Logged:" + all);
        }
        return nullptr;
    }
    if (!arguments.Take("expect")) return std::exchange(driver.errors, {});
    auto part = arguments.Rest();
    for (auto error = driver.errors.begin(); error != driver.errors.end(); ++error)
        if (error->find(part) != error->npos) {
            Json found = *error;
            driver.errors.erase(error);
            return found;
        }
    throw CommandError("No logged error speaks of: " + part);
}

Json Reach(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    static constexpr std::string_view names[] = {"none", "carrier", "local"};
    if (!arguments.IsEmpty()) {
        auto word = arguments.Word("");
        auto name = std::find(std::begin(names), std::end(names), word);
        if (name == std::end(names)) throw CommandError("Reach is none, carrier or local, not " + word);
        auto facts = Device();
        facts.reachability = Reachability(name - names);
        SetDevice(facts);
    }
    return std::string(names[int(Device().reachability)]);
}

Json Post(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    auto object = arguments.Word("OBJECT"), method = arguments.Word("METHOD");
    Bridge::Post(object, method, ReplaceAll(arguments.Rest(), "\\n", "\n"));
    return nullptr;
}

NativeValue ToNative(const Json& json)
{
    if (json.is_boolean()) return json.get<bool>();
    if (json.is_number_integer()) return json.get<int32_t>();
    if (json.is_number()) return json.get<float>();
    if (json.is_string()) return json.get<std::string>();
    NativeValue::List list;
    if (json.is_array())
        for (auto& element : json) list.push_back(ToNative(element));
    else
        return {};
    return list;
}

Json Native(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    bool answer = arguments.Take("answer"), fail = !answer && arguments.Take("fail");
    if (answer || fail || arguments.Take("restore")) {
        auto name = arguments.Word("CLASS"), method = arguments.Word("METHOD");
        auto text = arguments.Rest();
        if (answer)
            Bridge::Reply(name, method, ToNative(ParseJson(text).value_or(text)));
        else if (fail)
            Bridge::Script(name, method, [text](auto&) -> NativeValue { throw BridgeError(text); });
        else
            Bridge::Script(name, method, nullptr);
        return nullptr;
    }
    std::vector<std::string> calls;
    for (auto& call : Bridge::Calls()) calls.push_back(call.ToText());
    if (arguments.Take("forget")) Bridge::ForgetCalls();
    return calls;
}

const DriverCommand s_deviceCommands[] = {
    {"read", "PATH: a declared member: Menu/Play:Button.label, Vault.m_coins, Menu/Play.activeInHierarchy", &Read},
    {"trace", "[KIND]: what happened so far, in order", &ReadTrace},
    {"errors",
     "[expect TEXT | none]: what was logged as an error or warning since the last time; or takes one off, which has to "
     "be there; or fails if there is any",
     &Errors},
    {"reach", "[none | carrier | local]: reads or sets how the device reaches the network", &Reach},
    {"post", "OBJECT METHOD [TEXT]: a message of the native side; \\n begins a new line", &Post},
    {"native",
     "[forget]: calls of native classes. answer CLASS METHOD JSON, fail CLASS METHOD TEXT, restore CLASS METHOD: "
     "what a method does from now on",
     &Native},
};
} // namespace

} // namespace engine
