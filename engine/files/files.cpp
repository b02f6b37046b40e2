#include "engine/files/files.h"
#include "engine/app/session.h"
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <fnmatch.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine::Files {

namespace fs = std::filesystem;

namespace {
struct Folders {
    Path content, packaged, persistent, cache;
    bool isTemporary = false;
    int lock = -1; // of the persistent folder; it ends with the process, too

    Folders() = default;
    Folders(Folders&& other) noexcept { *this = std::move(other); }
    Folders& operator=(Folders&& other) noexcept
    {
        std::swap(content, other.content);
        std::swap(packaged, other.packaged);
        std::swap(persistent, other.persistent);
        std::swap(cache, other.cache);
        std::swap(isTemporary, other.isTemporary);
        std::swap(lock, other.lock);
        return *this;
    }
    ~Folders()
    {
        if (isTemporary) DeleteFolder(persistent);
        if (lock >= 0) close(lock);
    }
};
Session<Folders> s_folders;

// An open file that closes itself.
struct Handle {
    int file;
    ~Handle()
    {
        if (file >= 0) close(file);
    }
};

std::string Describe(std::string_view what, const Path& path)
{
    return std::string(what) + " " + path.string() + ": " + std::strerror(errno);
}
bool WriteAll(int file, ByteView block)
{
    while (!block.empty()) {
        ssize_t written = write(file, block.data(), block.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        block = block.subspan(written);
    }
    return true;
}

// The new content is written here first: beside the target, so that a rename can put it in place. One name for each
// target, so that a crash leaves one such file at most; the lock lets writers of the same target follow one another.
Path TemporaryFor(const Path& target) { return target.parent_path() / ("." + target.filename().string() + ".new"); }
int OpenTemporary(const Path& path)
{
    for (;;) {
        int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0644);
        if (file < 0) return -1;
        // Another program may hold it for long: the game must not stand still for that.
        int tries = 250;
        while (flock(file, LOCK_EX | LOCK_NB) != 0 && (errno == EINTR || errno == EWOULDBLOCK) && --tries > 0)
            usleep(2000);
        if (tries == 0) {
            close(file);
            errno = EWOULDBLOCK;
            return -1;
        }
        struct stat opened, named;
        bool isOurs = fstat(file, &opened) == 0 && stat(path.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
        if (isOurs && ftruncate(file, 0) == 0) return file;
        int error = errno;
        close(file);
        errno = error;
        if (isOurs) return -1;
        // While we waited, the writer before us put this file in its place: take a new one.
    }
}
// Makes a rename last through a power cut.
bool FlushFolder(const Path& folder)
{
    Handle handle{open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    return handle.file >= 0 && (fsync(handle.file) == 0 || errno == EINVAL); // some file systems need none
}
} // namespace

// --- folders ---------------------------------------------------------------------------------------------------------

static int Lock(const Path& persistent)
{
    int folder = open(persistent.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0 || flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return folder;
    close(folder);
    throw std::runtime_error("The game is open already: another window saves in " + persistent.string() + ".");
}
void RefuseUsed(const Path& persistent) { Handle{Lock(persistent)}; }

void Begin(const Path& content, const Path& persistent)
{
    Folders folders;
    folders.content = content;
    folders.packaged = content / "packaged";
    folders.persistent = persistent;
    if (persistent.empty()) {
        std::string name = (fs::temp_directory_path() / "game-XXXXXX").string();
        if (!mkdtemp(name.data())) throw std::runtime_error(Describe("No temporary folder could be made as", name));
        folders.persistent = name;
        folders.isTemporary = true;
    }
    folders.cache = folders.persistent / "cache";
    if (!CreateFolder(folders.cache) || access(folders.persistent.c_str(), W_OK) != 0 ||
        access(folders.cache.c_str(), W_OK) != 0)
        throw std::runtime_error("The folder " + folders.persistent.string() + " cannot be made or written to.");
    // The one that is closed last would overwrite what the other has saved.
    folders.lock = Lock(folders.persistent);
    *s_folders = std::move(folders);
}
const Path& Content() { return s_folders->content; }
const Path& Packaged() { return s_folders->packaged; }
const Path& Persistent() { return s_folders->persistent; }
const Path& Cache() { return s_folders->cache; }

bool ClearCache(std::optional<DateTime> now, double olderThanSeconds)
{
    std::error_code error;
    std::vector<Path> old;
    for (auto& entry : fs::recursive_directory_iterator(Cache(), error)) {
        if (entry.is_directory(error)) continue;
        auto written = LastWriteUtc(entry.path());
        if (!now || (written && (*now - *written).TotalSeconds() > olderThanSeconds)) old.push_back(entry.path());
    }
    return std::ranges::count_if(old, [](auto& path) { return !Delete(path); }) == 0 && !error;
}

bool IsSafeRelative(std::string_view path)
{
    if (path.empty() || path.find('\\') != path.npos || path.find('\0') != path.npos) return false;
    Path relative(path);
    return relative.is_relative() && std::find(relative.begin(), relative.end(), "..") == relative.end();
}

// --- reading ---------------------------------------------------------------------------------------------------------

namespace {
template<class B> std::optional<B> Read(const Path& path, std::string* reason = nullptr)
{
    auto fail = [&]() -> std::optional<B> {
        if (reason && errno != ENOENT) *reason = Describe("Cannot read", path);
        return {};
    };
    Handle handle{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    struct stat status;
    if (handle.file < 0 || fstat(handle.file, &status) != 0) return fail();
    if (S_ISDIR(status.st_mode)) return errno = EISDIR, fail();
    B content(size_t(status.st_size) + 1, 0); // one more: the end shows without another round
    size_t size = 0;
    for (;;) {
        ssize_t count = read(handle.file, content.data() + size, content.size() - size);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return fail();
        if (count == 0) break;
        size += count;
        if (size == content.size()) content.resize(size * 2);
    }
    content.resize(size);
    return content;
}
} // namespace

std::optional<std::string> ReadText(const Path& path)
{
    auto text = Read<std::string>(path);
    if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return text;
}
std::optional<Bytes> ReadBytes(const Path& path, std::string* reason) { return Read<Bytes>(path, reason); }

std::optional<std::vector<std::string>> ReadLines(const Path& path)
{
    auto text = ReadText(path);
    if (!text) return {};
    std::vector<std::string> lines;
    for (size_t at = 0; at < text->size();) {
        size_t end = std::min(text->find('\n', at), text->size());
        size_t length = end - at - (end > at && (*text)[end - 1] == '\r');
        lines.push_back(text->substr(at, length));
        at = end + 1;
    }
    return lines;
}

bool Exists(const Path& file)
{
    std::error_code error;
    return fs::exists(file, error) && !fs::is_directory(file, error);
}
bool FolderExists(const Path& folder)
{
    std::error_code error;
    return fs::is_directory(folder, error);
}

namespace {
std::vector<Path> ListEntries(const Path& folder, const char* pattern, bool folders)
{
    std::vector<Path> paths;
    std::error_code error;
    for (auto& entry : fs::directory_iterator(folder, error))
        if (entry.is_directory(error) == folders &&
            fnmatch(pattern, entry.path().filename().c_str(), FNM_PERIOD | FNM_NOESCAPE) == 0)
            paths.push_back(entry.path());
    std::sort(paths.begin(), paths.end());
    return paths;
}
} // namespace
std::vector<Path> List(const Path& folder, std::string_view pattern)
{
    return ListEntries(folder, std::string(pattern).c_str(), false);
}
std::vector<Path> ListFolders(const Path& folder) { return ListEntries(folder, "*", true); }

std::optional<DateTime> LastWriteUtc(const Path& path)
{
    struct stat status;
    if (stat(path.c_str(), &status) != 0) return {};
    return DateTime::FromUnixSeconds(status.st_mtim.tv_sec) + TimeSpan(status.st_mtim.tv_nsec / 100);
}
std::optional<uint64_t> Size(const Path& file)
{
    std::error_code error;
    auto size = fs::file_size(file, error);
    return error ? std::nullopt : std::optional<uint64_t>(size);
}

// --- writing ---------------------------------------------------------------------------------------------------------

Writer::Writer(Path target) : m_target(std::move(target)), m_temporary(TemporaryFor(m_target))
{
    m_file = OpenTemporary(m_temporary);
    if (m_file < 0) Fail("Cannot write");
}
Writer::~Writer()
{
    if (m_file < 0) return;
    unlink(m_temporary.c_str());
    close(m_file);
}
bool Writer::Fail(std::string_view what)
{
    if (m_reason.empty()) m_reason = Describe(what, m_target);
    return false;
}
bool Writer::Write(ByteView block)
{
    if (!m_reason.empty() || m_file < 0) return false;
    return WriteAll(m_file, block) || Fail("Cannot write");
}
bool Writer::Commit(bool flush)
{
    if (!m_reason.empty() || m_file < 0) return false;
    if (flush && fsync(m_file) != 0) return Fail("Cannot flush");
    if (rename(m_temporary.c_str(), m_target.c_str()) != 0) return Fail("Cannot replace");
    close(std::exchange(m_file, -1)); // only now: the lock goes with it
    return !flush || FlushFolder(m_target.parent_path()) || Fail("Cannot flush the folder of");
}

bool WriteAtomic(const Path& path, ByteView content, std::string* reason)
{
    Writer writer(path);
    writer.Write(content);
    if (writer.Commit()) return true;
    if (reason) *reason = writer.Reason();
    return false;
}
bool WriteCopy(const Path& path, ByteView content, std::string* reason)
{
    Writer writer(path);
    writer.Write(content);
    if (writer.Commit(false)) return true;
    if (reason) *reason = writer.Reason();
    return false;
}
bool WriteAtomic(const Path& path, std::string_view text, std::string* reason)
{
    return WriteAtomic(path, AsBytes(text), reason);
}

bool AppendLines(const Path& path, std::span<const std::string> lines, std::string* reason)
{
    Handle handle{open(path.c_str(), O_RDWR | O_CREAT | O_APPEND | O_CLOEXEC, 0644)};
    std::string text;
    if (handle.file >= 0) {
        char last = '\n';
        off_t size = lseek(handle.file, 0, SEEK_END);
        if (size > 0 && pread(handle.file, &last, 1, size - 1) == 1 && last != '\n') text = "\n";
        for (auto& line : lines) (text += line) += '\n';
        if (WriteAll(handle.file, AsBytes(text))) return true;
    }
    if (reason) *reason = Describe("Cannot append to", path);
    return false;
}

// --- arranging -------------------------------------------------------------------------------------------------------

bool CreateFolder(const Path& folder)
{
    std::error_code error;
    fs::create_directories(folder, error);
    return FolderExists(folder);
}
bool Copy(const Path& from, const Path& to)
{
    auto content = ReadBytes(from);
    return content && WriteAtomic(to, *content);
}
bool Move(const Path& from, const Path& to)
{
    std::error_code error;
    fs::rename(from, to, error);
    if (!error) return true;
    return error == std::errc::cross_device_link && Copy(from, to) && Delete(from);
}
bool Delete(const Path& file)
{
    std::error_code error;
    if (!fs::is_directory(file, error)) fs::remove(file, error);
    return !fs::exists(file, error) && !error;
}
bool DeleteFolder(const Path& folder)
{
    std::error_code error;
    fs::remove_all(folder, error);
    return !error;
}

} // namespace engine::Files
