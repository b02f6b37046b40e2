#include "game/foundation/property_store.h"
#include "engine/app/session.h"
#include "engine/base/text.h"
#include "engine/content/resources.h"
#include "engine/crypto/crypto.h"
#include "engine/files/files.h"
#include "engine/log/guard.h"
#include "game/core/output.h"
#include "game/core/property_text.h"
#include "game/foundation/event_dispatch.h"
#include "game/settings.h"
#include <chrono>
#include <thread>
#include <unordered_set>

namespace Krell::QXPropertyStore {

namespace {
constexpr uint8_t kSaveVersion = 3;
constexpr int32_t kClientVersion = 0;
constexpr const char* kFileName = "save";

// What the last load found where a file is written.
enum class Found {
    Usable,      // or nothing at all
    NotUsable,   // moved aside before it is replaced
    NotOpenable, // left alone
};

struct Store {
    std::unique_ptr<QXPropertyList> properties = std::make_unique<QXPropertyList>();
    std::string passphrase = Settings::Text("savePlaceholderPassphrase");
    State state = State::None;
    bool ownsFiles = false; // loaded, reset or written by this process: a save replaces nothing unknown
    bool lastSaveFailed = false;
    Found found[2] = {}; // by file type
    Check check;
    std::vector<uint64_t> failedToLoad; // listeners that hold no values worth saving
};
Session<Store> s_store;

Found& FoundAt(FileType type) { return s_store->found[int(type)]; }

// Runs one operation: others are dropped until it has ended, and after a failure until ResetState.
template<class F> void Run(State state, F&& operation)
{
    if (s_store->state != State::None) return;
    s_store->state = state;
    operation();
    s_store->state = State::None;
}

// --- listeners

void HandOut()
{
    s_store->failedToLoad.clear();
    const Value list[] = {&ActiveProperties()};
    QXEventDispatch::GenerateEventOneByOne(PropertyStore_LoadEvent, list, [](Object& listener, auto& call) {
        uint64_t id = listener.Id();
        if (!Guard("the loading of " + listener.GetType().FullName(), call)) s_store->failedToLoad.push_back(id);
    });
    s_store->ownsFiles = true; // not before every listener has its values
}

void Collect()
{
    auto& properties = ActiveProperties().Properties;
    auto last = std::exchange(properties, {});
    ActiveProperties().Reindex();
    bool allSaved = true;
    const Value list[] = {&ActiveProperties()};
    QXEventDispatch::GenerateEventOneByOne(PropertyStore_SaveEvent, list, [&](Object& listener, auto& call) {
        size_t before = properties.size();
        bool saved = std::ranges::find(s_store->failedToLoad, listener.Id()) == s_store->failedToLoad.end() &&
                     Guard("the saving of " + listener.GetType().FullName(), call);
        if (!saved) { // half of its values would fit nothing
            properties.resize(std::min(before, properties.size()));
            ActiveProperties().Reindex();
        }
        allSaved &= saved;
    });
    if (allSaved) return;
    std::unordered_set<uint32_t> written;
    for (auto& property : properties) written.insert(property.m_nameCRC);
    for (auto& property : last)
        if (!written.contains(property.m_nameCRC)) properties.push_back(std::move(property));
}

// --- files

// The first ones are kept: they are the most likely to hold something that can still be saved by hand.
bool MoveAside(FileType type)
{
    if (FoundAt(type) != Found::NotUsable) return FoundAt(type) == Found::Usable;
    Files::Path path = GetFilePath(type), aside = path.string() + "-unreadable";
    if (!Files::Exists(aside) && Files::Exists(path) && !Files::Move(path, aside)) {
        QXOutput::LogError("The unreadable file " + path.string() + " can't be moved aside and is left alone");
        FoundAt(type) = Found::NotOpenable;
        return false;
    }
    FoundAt(type) = Found::Usable;
    return true;
}

bool WritePrimary(const Bytes& content)
{
    constexpr int kAttempts = 5;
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
            return false; // the backup keeps the last good state
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    if (attempt > 1) QXOutput::LogError("Save succeeded on retry\n");
    return true;
}

void SavePropertyData()
{
    Bytes content = ToFile(ActiveProperties());
    bool hasPrimary = MoveAside(FileType::Primary), hasBackup = MoveAside(FileType::Backup);
    s_store->lastSaveFailed = hasPrimary && !WritePrimary(content);
    if (s_store->lastSaveFailed) return;
    s_store->ownsFiles = true;
    std::string reason;
    auto write = hasPrimary ? &Files::WriteCopy : static_cast<decltype(&Files::WriteCopy)>(&Files::WriteAtomic);
    if (hasBackup && !write(GetFilePath(FileType::Backup), content, &reason))
        QXOutput::LogError("Unable to copy file " + reason);
}

// Into the list; false when there is no such file or it is of no use.
bool LoadPropertyData(FileType type, bool checked)
{
    std::string reason;
    auto file = Files::ReadBytes(GetFilePath(type), &reason);
    FoundAt(type) = file || reason.empty() ? Found::Usable : Found::NotOpenable;
    if (file && FromFile(*file, ActiveProperties(), &reason)) {
        if (!checked || !s_store->check) return true;
        Guard("the check of the saved state", [&] { reason = s_store->check(ActiveProperties()); });
        if (reason.empty()) return true;
    }
    if (file) FoundAt(type) = Found::NotUsable;
    if (checked && !reason.empty())
        QXOutput::LogError("The saved state in " + GetFilePath(type) + " is not usable: " + reason);
    return false;
}
} // namespace

QXPropertyList& ActiveProperties() { return *s_store->properties; }
State CurrentState() { return s_store->state; }
bool CanSave() { return s_store->state == State::None; }
bool LastSaveFailed() { return s_store->lastSaveFailed; }
std::string Key() { return s_store->passphrase; }
void SetKey(const std::string& passphrase) { s_store->passphrase = passphrase; }
void ResetState() { s_store->state = State::None; }
void SetCheck(Check check) { s_store->check = std::move(check); }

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
        Collect();
        SavePropertyData();
    });
}

void Load()
{
    Run(State::Loading, [] {
        constexpr auto kPrimary = FileType::Primary, kBackup = FileType::Backup;
        bool usable = LoadPropertyData(kPrimary, true) || LoadPropertyData(kBackup, true);
        if (!usable) {
            // Better what the values' owners can make of it than nothing at all.
            Found found[] = {FoundAt(kPrimary), FoundAt(kBackup)};
            usable = LoadPropertyData(kPrimary, false) || LoadPropertyData(kBackup, false);
            std::ranges::copy(found, s_store->found);
        }
        if (!usable) ActiveProperties().Properties.clear();
        HandOut();
    });
}

void Reset()
{
    Run(State::Reset, [] {
        ActiveProperties().Properties.clear();
        HandOut();
    });
}

void DebugWipeSaveFile()
{
    for (auto type : {FileType::Primary, FileType::Backup})
        if (Files::Delete(GetFilePath(type))) FoundAt(type) = Found::Usable;
}

std::string GetSaveFileAsWholeString()
{
    auto file = Files::ReadBytes(GetFilePath(FileType::Primary));
    if (!file) throw std::runtime_error("There is no save file");
    return std::string(AsText(*file));
}

// --- the file --------------------------------------------------------------------------------------------------------

// version, length, ciphertext; then a mark and the digest of all that stands before it. Older games ignore what follows
// the ciphertext, and their files have something else there or nothing.
static constexpr std::string_view kDigestMark = "digest:";

Bytes ToFile(const QXPropertyList& list)
{
    Bytes file{kSaveVersion};
    PropertyText::AppendBlock(file,
                              PropertyText::Encipher(Key(), PropertyText::Write(kClientVersion, list.Properties)));
    std::string mark = std::string(kDigestMark) + Md5(file);
    file.insert(file.end(), mark.begin(), mark.end());
    return file;
}

// The cipher has no check of its own: a damaged block becomes noise in the middle of a value.
static bool IsNoise(std::string_view text)
{
    text = text.substr(0, text.find_last_not_of('\0') + 1);
    for (size_t at = 0; at < text.size();) {
        size_t begin = at;
        char32_t character = NextCharacter(text, at);
        bool isWritten = character >= ' ' || character == '\n' || character == '\r' || character == '\t' ||
                         character == PropertyText::kEscaped;
        if (!isWritten || (character == 0xFFFD && text.substr(begin, at - begin) != "\uFFFD")) return true;
    }
    return false;
}

static std::optional<std::vector<SavedProperty>> Read(ByteView file, std::string& reason)
{
    reason = "it is empty";
    if (file.empty()) return {};
    reason = "it has the version " + ToText(int(file[0]));
    if (file[0] != kSaveVersion) return {};
    reason = "it is cut off";
    auto ciphertext = PropertyText::ReadBlock(file.subspan(1));
    if (!ciphertext) return {};
    size_t end = size_t(ciphertext->data() + ciphertext->size() - file.data());
    std::string_view mark = AsText(file.subspan(end));
    bool hasDigest = mark.starts_with(kDigestMark);
    reason = "it is damaged";
    if (hasDigest && mark.substr(kDigestMark.size(), 32) != Md5(file.first(end))) return {};
    reason = "it is damaged, or was written under another passphrase";
    auto text = PropertyText::Decipher(Key(), *ciphertext);
    if (!text || (!hasDigest && IsNoise(*text))) return {};
    return PropertyText::Read(*text, kClientVersion);
}

bool FromFile(ByteView file, QXPropertyList& list, std::string* reason)
{
    std::string why;
    auto properties = Read(file, why);
    if (reason) *reason = properties ? "" : why;
    if (!properties) return false;
    // A hash that occurs twice keeps its first place and its later value. Looked up in a map: there may be many.
    std::unordered_map<uint32_t, size_t> places;
    list.Properties.clear();
    list.Reindex();
    for (auto& property : *properties) {
        if (property.m_nameCRC == 0) continue;
        auto [place, isNew] = places.try_emplace(property.m_nameCRC, list.Properties.size());
        if (isNew)
            list.Properties.push_back(std::move(property));
        else
            list.Properties[place->second].m_value = std::move(property.m_value);
    }
    return true;
}

} // namespace Krell::QXPropertyStore
