// Files and the folders that the game may use. Everything that can fail on any day answers with false or none; whoever
// wants to know why hands in a text for the reason.
//
//     auto path = Files::Persistent() / "save";        // a rooted second path stands alone
//     if (!Files::WriteAtomic(path, AsBytes(text), &reason)) Log::Error(reason);
#pragma once
#include "engine/base/bytes.h"
#include "engine/base/date_time.h"
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine::Files {

using Path = std::filesystem::path;

// --- folders ---------------------------------------------------------------------------------------------------------
// Called by the engine at start. The persistent folder is made when missing; without one, a temporary folder serves
// that goes when the engine ends. A folder that another running game uses is refused.
void Begin(const Path& content, const Path& persistent);
void RefuseUsed(const Path& persistent); // the same beforehand, for whoever has to do something else first
const Path& Content();    // scenes, resources and packaged files; read only
const Path& Packaged();   // files that came with the game and are read as files
const Path& Persistent(); // survives a restart
const Path& Cache();      // may be emptied at any time
// Removes what the cache holds: all, or what was last written more than so many seconds before `now`.
// False when something is still there.
bool ClearCache(std::optional<DateTime> now = {}, double olderThanSeconds = 0);

// Whether a path from outside stays below the folder it is appended to: relative, no "..", no backslash.
bool IsSafeRelative(std::string_view path);

// --- reading ---------------------------------------------------------------------------------------------------------
std::optional<std::string> ReadText(const Path& path); // UTF-8; a byte order mark is left out
// The reason stays empty when there is simply no such file.
std::optional<Bytes> ReadBytes(const Path& path, std::string* reason = nullptr);
std::optional<std::vector<std::string>> ReadLines(const Path& path); // ends "\n" and "\r\n", without them
bool Exists(const Path& file);
bool FolderExists(const Path& folder);
// Files directly in the folder, sorted by name. The pattern knows * and ?. Names that begin with a dot are left out, as
// are folders.
std::vector<Path> List(const Path& folder, std::string_view pattern = "*");
std::vector<Path> ListFolders(const Path& folder);
std::optional<DateTime> LastWriteUtc(const Path& path);
std::optional<uint64_t> Size(const Path& file);

// --- writing ---------------------------------------------------------------------------------------------------------
// The file holds the old content or the new, also after a power cut: never a mix, never nothing. When it fails the old
// content is untouched. Every file that is written as a whole is written this way.
[[nodiscard]] bool WriteAtomic(const Path& path, ByteView content, std::string* reason = nullptr);
[[nodiscard]] bool WriteAtomic(const Path& path, std::string_view text, std::string* reason = nullptr);
// For a second copy of what is safe elsewhere: never a mix, but after a power cut it may be empty. Costs no waiting for
// the disk.
[[nodiscard]] bool WriteCopy(const Path& path, ByteView content, std::string* reason = nullptr);

// Adds lines at the end, each with a line break. A last line that was cut off by a crash is closed first.
[[nodiscard]] bool AppendLines(const Path& path, std::span<const std::string> lines, std::string* reason = nullptr);

// WriteAtomic in pieces, for what is too large to hold: the target changes with Commit, or not at all.
class Writer {
public:
    explicit Writer(Path target);
    ~Writer(); // without Commit: removes what was written
    Writer(const Writer&) = delete;
    Writer& operator=(const Writer&) = delete;
    // After a failure all further calls fail, and Reason tells about the first.
    bool Write(ByteView block);
    [[nodiscard]] bool Commit(bool flush = true);
    const std::string& Reason() const { return m_reason; }

private:
    bool Fail(std::string_view what);
    Path m_target, m_temporary;
    int m_file = -1;
    std::string m_reason;
};

// --- arranging -------------------------------------------------------------------------------------------------------
bool CreateFolder(const Path& folder);       // with its parents; true when it exists afterwards
bool Copy(const Path& from, const Path& to); // atomic like WriteAtomic; replaces the target
bool Move(const Path& from, const Path& to); // replaces the target
bool Delete(const Path& file);               // true when it does not exist afterwards
bool DeleteFolder(const Path& folder);       // with everything in it

} // namespace engine::Files
