#include "game/foundation/property_store.h"
#include "engine/app/session.h"
#include "engine/base/text.h"
#include "engine/content/resources.h"
#include "engine/crypto/crypto.h"
#include "engine/files/files.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/settings.h"
#include <chrono>
#include <thread>

namespace Krell::QXPropertyStore {

namespace {
constexpr uint8_t kSaveVersion = 3;
constexpr int32_t kClientVersion = 0;
constexpr const char* kFileName = "save";
constexpr size_t kHeader = 5; // version byte, length of the ciphertext

struct Store {
    std::unique_ptr<QXPropertyList> properties = std::make_unique<QXPropertyList>();
    std::string passphrase = Settings::Text("savePlaceholderPassphrase");
    State state = State::None;
    bool ownsFiles = false; // loaded, reset or written by this process: a save replaces nothing unknown
};
Session<Store> s_store;

Bytes FileKey()
{
    std::string text = ToBase64(AsBytes(s_store->passphrase)).substr(0, 16);
    text.resize(16, '=');
    auto bytes = AsBytes(text);
    return Bytes(bytes.begin(), bytes.end());
}
Bytes StartVector()
{
    std::string text = Settings::Text("saveVector");
    text.resize(16, '0');
    auto bytes = AsBytes(text);
    return Bytes(bytes.begin(), bytes.end());
}

// --- values on one line ----------------------------------------------------------------------------------------------
// Only a value with a line break, or one that begins with the mark itself, is written with escapes: all others stay byte
// for byte as older versions wrote them.

constexpr char kEscaped = '\x01';

void AppendValue(std::string& text, const std::string& value)
{
    if (value.find_first_of("\n\r") == value.npos && !value.starts_with(kEscaped)) {
        text += value;
        return;
    }
    text += kEscaped;
    for (char c : value) {
        if (c == '\\') text += "\\\\";
        else if (c == '\n') text += "\\n";
        else if (c == '\r') text += "\\r";
        else text += c;
    }
}
std::string ReadValue(std::string_view line)
{
    if (!line.starts_with(kEscaped)) return std::string(line);
    std::string value;
    for (size_t i = 1; i < line.size(); ++i) {
        if (line[i] != '\\' || i + 1 == line.size()) {
            value += line[i];
            continue;
        }
        char c = line[++i];
        value += c == 'n' ? '\n' : c == 'r' ? '\r' : c;
    }
    return value;
}

// The text up to the next line break, which is taken off with it.
std::optional<std::string_view> TakeLine(std::string_view& text)
{
    auto end = text.find('\n');
    if (end == text.npos) return std::nullopt;
    auto line = text.substr(0, end);
    text.remove_prefix(end + 1);
    if (line.ends_with('\r')) line.remove_suffix(1);
    return line;
}

// Runs one operation: others are dropped until it has ended, and after a failure until ResetState.
template<class F> void Run(State state, F&& operation)
{
    if (s_store->state != State::None) return;
    s_store->state = state;
    operation();
    s_store->state = State::None;
}

void SavePropertyData()
{
    constexpr int kAttempts = 5;
    Bytes content = ToFile(ActiveProperties());
    std::string reason;
    for (int attempt = 1; !Files::WriteAtomic(GetFilePath(FileType::Primary), content, &reason); ++attempt) {
        if (attempt == 1) {
            QXOutput::LogError("Save failed, retrying: " + reason + "\n");
            Resources::ReleaseUnused();
            QXOutput::LogError("Forced garbage collection: " + reason + "\n");
        }
        if (attempt == kAttempts) {
            QXOutput::LogError("The game could not be saved: " + reason);
            return; // the backup keeps the last good state
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        reason.clear();
    }
    if (!reason.empty()) QXOutput::LogError("Save succeeded on retry\n");
    s_store->ownsFiles = true;
    if (!Files::WriteAtomic(GetFilePath(FileType::Backup), content, &reason))
        QXOutput::LogError("Unable to copy file " + reason);
}
} // namespace

QXPropertyList& ActiveProperties() { return *s_store->properties; }
State CurrentState() { return s_store->state; }
bool CanSave() { return s_store->state == State::None; }
std::string Key() { return s_store->passphrase; }
void SetKey(const std::string& passphrase) { s_store->passphrase = passphrase; }
void ResetState() { s_store->state = State::None; }

std::string GetFilePath(FileType type)
{
    return (Files::Persistent() / (std::string(kFileName) + (type == FileType::Backup ? "-backup" : ""))).string();
}

void Save()
{
    if (!CanSave()) return;
    if (!s_store->ownsFiles &&
        (Files::Exists(GetFilePath(FileType::Primary)) || Files::Exists(GetFilePath(FileType::Backup)))) {
        QXOutput::LogError("Nothing is saved before the saved state has been loaded");
        return;
    }
    Run(State::Saving, [] {
        ActiveProperties().Properties.clear();
        QXEventDispatch::GenerateEvent(PropertyStore_SaveEvent, &ActiveProperties());
        SavePropertyData();
    });
}

void Load()
{
    Run(State::Loading, [] {
        auto usable = [](FileType type) {
            auto file = Files::ReadBytes(GetFilePath(type));
            return file && FromFile(*file, ActiveProperties());
        };
        if (!usable(FileType::Primary) && !usable(FileType::Backup)) ActiveProperties().Properties.clear();
        QXEventDispatch::GenerateEvent(PropertyStore_LoadEvent, &ActiveProperties());
        s_store->ownsFiles = true; // not before every listener has its values
    });
}

void Reset()
{
    Run(State::Reset, [] {
        ActiveProperties().Properties.clear();
        QXEventDispatch::GenerateEvent(PropertyStore_LoadEvent, &ActiveProperties());
        s_store->ownsFiles = true;
    });
}

void DebugWipeSaveFile()
{
    Files::Delete(GetFilePath(FileType::Primary));
    Files::Delete(GetFilePath(FileType::Backup));
}

std::string GetSaveFileAsWholeString()
{
    auto file = Files::ReadBytes(GetFilePath(FileType::Primary));
    if (!file) throw std::runtime_error("There is no save file");
    return std::string(AsText(*file));
}

// --- the file --------------------------------------------------------------------------------------------------------

Bytes ToFile(const QXPropertyList& list)
{
    std::string text = ToText(kClientVersion) + "\n" + ToText(list.Properties.size()) + "\n";
    for (auto& property : list.Properties) {
        text += ToText(property.m_nameCRC) + "\n";
        AppendValue(text, property.m_value);
        text += '\n';
    }
    auto ciphertext = EncipherCbcZeros(FileKey(), StartVector(), AsBytes(text));
    if (!ciphertext) throw std::runtime_error("The saved state could not be enciphered");
    Bytes file{kSaveVersion};
    for (int i = 0; i < 4; ++i) file.push_back(uint8_t(ciphertext->size() >> (8 * i)));
    file.insert(file.end(), ciphertext->begin(), ciphertext->end());
    return file;
}

bool FromFile(ByteView file, QXPropertyList& list)
{
    if (file.size() < kHeader || file[0] != kSaveVersion) return false;
    uint32_t length = 0;
    for (int i = 0; i < 4; ++i) length |= uint32_t(file[size_t(1 + i)]) << (8 * i);
    if (int32_t(length) < 0) return false;
    auto ciphertext = file.subspan(kHeader, std::min<size_t>(length, file.size() - kHeader));
    auto plain = DecipherCbcZeros(FileKey(), StartVector(), ciphertext);
    if (!plain) return false;

    std::string_view text = AsText(*plain);
    auto number = [&](auto kind) {
        auto line = TakeLine(text);
        return line ? Parse<decltype(kind)>(*line) : std::nullopt;
    };
    auto version = number(int32_t());
    auto count = number(int32_t());
    if (version != kClientVersion || !count || *count < 0) return false;
    list.Properties.clear();
    for (int32_t i = 0; i < *count; ++i) {
        auto hash = number(uint32_t());
        auto value = TakeLine(text);
        if (!hash || !value) return false;
        list.AddProperty(std::nullopt, *hash, ReadValue(*value));
    }
    return true;
}

} // namespace Krell::QXPropertyStore
