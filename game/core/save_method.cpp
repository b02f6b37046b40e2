/*
 * Keeps the slots as enciphered files in one folder. Work on a single slot goes through PathOf
 * first, which refuses names that can't be file names; listing and wiping everything start from
 * the folder and know their files by the prefix m_outputFileName. SaveData enciphers, frames the
 * result as a block and writes it, and LoadData undoes these steps in reverse.
 */
#include "game/core/save_method.h"
#include "engine/app/time.h"
#include "engine/content/resources.h"
#include "game/core/output.h"
#include "game/core/property_text.h"
#include "game/util/collections.h"
#include <chrono>
#include <thread>

namespace Ostrel {

QXSaveMethodEncrypted::QXSaveMethodEncrypted(std::string key, std::string outputFileName)
    : m_key(std::move(key)), m_outputFileName(std::move(outputFileName))
{
    // Looks at the member, as `key` has been moved from by now.
    if (m_key.size() < 10) throw std::invalid_argument("The passphrase of saved files needs at least 10 bytes");
}

std::optional<Files::Path> QXSaveMethodEncrypted::PathOf(FileType type, const std::string& identifier) const
{
    // Both separators are refused on every platform, so the result stays a single file name behind
    // the prefix.
    if (identifier.find_first_of("/\\") != identifier.npos) {
        QXOutput::LogError("\"" + identifier + "\" can't be the name of a save file");
        return {};
    }
    return Files::Persistent() /
           (m_outputFileName + identifier + std::string(type == FileType::Backup ? BackupSuffix : ""));
}

// --- which slots there are ------------------------------------------------------------------------------------------

std::vector<Files::Path> QXSaveMethodEncrypted::AllFiles() const
{
    auto files = Files::List(Files::Persistent());
    // The prefix alone decides what is a save file, for GetAllSaveIdentifiers and WipeAllSaveFiles
    // alike.
    std::erase_if(files, [this](auto& file) { return !file.filename().string().starts_with(m_outputFileName); });
    return files;
}
const std::vector<std::string>& QXSaveMethodEncrypted::GetAllSaveIdentifiers()
{
    // Callers get a reference to this member, so the next call or a wipe changes the list they
    // hold.
    m_saveIdentifiers.clear();
    for (auto& file : AllFiles()) {
        // With the prefix "save", both "save2" and "save2-backup" come down to "2", which is
        // listed once. A slot of which only the backup is left is therefore still found.
        std::string identifier = file.filename().string().substr(m_outputFileName.size());
        if (identifier.ends_with(BackupSuffix)) identifier.resize(identifier.size() - BackupSuffix.size());
        Krell::ListExtensions::AddUnique(m_saveIdentifiers, identifier);
    }
    return m_saveIdentifiers;
}
bool QXSaveMethodEncrypted::TryGetSaveVersion(const std::string& identifier, int64_t& version)
{
    version = 0;
    auto path = PathOf(FileType::Primary, identifier);
    if (!path) return false;
    // A file without a readable write time counts as written in 1601, older than any real save.
    // The result is still true; only a refused identifier gives false.
    DateTime never(1601, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
    version = Time::ToLocal(Files::LastWriteUtc(*path).value_or(never)).Ticks();
    return true;
}

// --- reading, writing, removing -------------------------------------------------------------------------------------

bool QXSaveMethodEncrypted::SaveData(FileType type, std::string_view content, const std::string& identifier)
{
    constexpr int kAttempts = 5;
    auto path = PathOf(type, identifier);
    if (!path) return false;
    Bytes file;
    // Enciphered once, before the loop, so that every attempt writes the same bytes.
    PropertyText::AppendBlock(file, PropertyText::Encipher(m_key, content));
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
        std::string reason;
        if (Files::WriteAtomic(*path, file, &reason)) return true;
        QXOutput::LogError("Exception occurred during saving " + reason);
        // Each failure frees memory and cache space before the next try. Five failures hold up the
        // calling thread for at least 5 × 10 = 50 ms.
        Resources::ReleaseUnused();
        Files::ClearCache(); // the device may be full
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
}
bool QXSaveMethodEncrypted::BackupData(const std::string& identifier)
{
    auto from = PathOf(FileType::Primary, identifier), to = PathOf(FileType::Backup, identifier);
    return from && to && Files::Copy(*from, *to);
}
std::optional<std::string> QXSaveMethodEncrypted::LoadData(FileType type, const std::string& identifier)
{
    auto path = PathOf(type, identifier);
    // Each step runs only if the one before gave a value, so a refused name, an unreadable file
    // and a broken block all end as none.
    auto file = path ? Files::ReadBytes(*path) : std::nullopt;
    auto ciphertext = file ? PropertyText::ReadBlock(*file) : std::nullopt;
    return ciphertext ? PropertyText::Decipher(m_key, *ciphertext) : std::nullopt;
}
void QXSaveMethodEncrypted::WipeSaveFile(const std::string& identifier)
{
    for (auto type : {FileType::Primary, FileType::Backup})
        if (auto path = PathOf(type, identifier)) Files::Delete(*path);
}
void QXSaveMethodEncrypted::WipeAllSaveFiles()
{
    m_saveIdentifiers.clear();
    // A file that can't be deleted is logged and the loop goes on with the rest.
    for (auto& file : AllFiles())
        if (!Files::Delete(file))
            QXOutput::LogError("QXSaveMethodEncrypted failed to delete a save file with the following exception: " +
                               file.string() + " is still there");
}

} // namespace Ostrel
