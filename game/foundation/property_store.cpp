#include "game/foundation/property_store.h"
#include "engine/app/session.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "game/core/output.h"
#include "game/core/property_text.h"
#include "game/foundation/event_dispatch.h"
#include "game/settings.h"
#include <chrono>
#include <thread>

namespace Krell::QXPropertyStore {

namespace {
constexpr uint8_t kSaveVersion = 3;
constexpr int32_t kClientVersion = 0;
constexpr const char* kFileName = "save";

struct Store {
    std::unique_ptr<QXPropertyList> properties = std::make_unique<QXPropertyList>();
    std::string passphrase = Settings::Text("savePlaceholderPassphrase");
    State state = State::None;
    bool ownsFiles = false; // loaded, reset or written by this process: a save replaces nothing unknown
};
Session<Store> s_store;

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
    int attempt = 1;
    for (; !Files::WriteAtomic(GetFilePath(FileType::Primary), content, &reason); ++attempt) {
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
    }
    if (attempt > 1) QXOutput::LogError("Save succeeded on retry\n");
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
    Bytes file{kSaveVersion};
    PropertyText::AppendBlock(file,
                              PropertyText::Encipher(Key(), PropertyText::Write(kClientVersion, list.Properties)));
    return file;
}

bool FromFile(ByteView file, QXPropertyList& list)
{
    if (file.empty() || file[0] != kSaveVersion) return false;
    auto ciphertext = PropertyText::ReadBlock(file.subspan(1));
    auto text = ciphertext ? PropertyText::Decipher(Key(), *ciphertext) : std::nullopt;
    auto properties = text ? PropertyText::Read(*text, kClientVersion) : std::nullopt;
    if (!properties) return false;
    list.Properties.clear();
    for (auto& property : *properties) list.AddProperty(std::nullopt, property.m_nameCRC, std::move(property.m_value));
    return true;
}

} // namespace Krell::QXPropertyStore
