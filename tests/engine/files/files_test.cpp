#include "engine/app/session.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include <csignal>
#include <chrono>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class FilesTest : public testing::Test {
protected:
    void SetUp() override
    {
        Files::Begin("content", "");
        folder = Files::Persistent();
    }
    void TearDown() override { SessionBase::ResetAll(); }
    Files::Path folder;
};

// All of one letter, which also decides the length: a mix of two versions or a cut one is found at once.
Bytes Version(int number) { return Bytes(200'000 + number % 26 * 10'000, uint8_t('a' + number % 26)); }
bool IsOneVersion(const Bytes& content) { return !content.empty() && content == Version(content[0] - 'a'); }

// 60 writers are killed at moments spread over the time that a write takes just then.
TEST_F(FilesTest, AKilledWriterLeavesOneCompleteVersion)
{
    auto path = folder / "save";
    ASSERT_TRUE(Files::WriteAtomic(path, Version(0)));
    for (int i = 0; i < 60; ++i) {
        int ready[2];
        ASSERT_EQ(pipe(ready), 0);
        pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            for (int number = i;; ++number)
                if (!Files::WriteAtomic(path, Version(number)) || write(ready[1], "x", 1) != 1) _exit(1);
        }
        close(ready[1]);
        char written;
        ASSERT_EQ(read(ready[0], &written, 1), 1);
        auto start = std::chrono::steady_clock::now();
        ASSERT_EQ(read(ready[0], &written, 1), 1);
        auto once = std::chrono::steady_clock::now() - start;
        std::this_thread::sleep_for(once * (i * 37 % 60) / 60);
        kill(child, SIGKILL);
        int status;
        waitpid(child, &status, 0);
        close(ready[0]);
        ASSERT_TRUE(WIFSIGNALED(status)) << "the writer gave up";
        auto after = Files::ReadBytes(path);
        ASSERT_TRUE(after);
        ASSERT_TRUE(IsOneVersion(*after)) << "after kill " << i << ": " << after->size() << " bytes";
    }
    EXPECT_THAT(Files::List(folder), ElementsAre(path));
}

TEST_F(FilesTest, WhatAKilledWriterHadBegunIsInNoFile)
{
    auto path = folder / "save";
    pid_t child = fork();
    if (child == 0) {
        Files::Writer writer(path);
        writer.Write(Version(25)); // longer than what comes next
        _exit(0);
    }
    waitpid(child, nullptr, 0);
    ASSERT_TRUE(Files::WriteAtomic(path, Version(0)));
    EXPECT_TRUE(IsOneVersion(*Files::ReadBytes(path)));
}

TEST_F(FilesTest, WritersOfOneFileDoNotMix)
{
    auto path = folder / "shared";
    std::vector<std::jthread> writers;
    std::atomic<int> failures = 0;
    for (int i = 0; i < 4; ++i)
        writers.emplace_back([&, i] {
            for (int k = 0; k < 25; ++k) failures += !Files::WriteAtomic(path, Version(i * 7 + k));
        });
    writers.clear();
    EXPECT_EQ(failures, 0);
    EXPECT_TRUE(IsOneVersion(*Files::ReadBytes(path)));
}

TEST_F(FilesTest, AFailedWriteIsReportedAndTouchesNothing)
{
    std::string reason;
    EXPECT_FALSE(Files::WriteAtomic(folder / "missing" / "file", "text", &reason));
    EXPECT_THAT(reason, testing::HasSubstr("missing"));

    auto path = folder / "large";
    ASSERT_TRUE(Files::WriteAtomic(path, "old"));
    {
        Files::Writer writer(path);
        EXPECT_TRUE(writer.Write(AsBytes("half of the new")));
    } // never committed
    int backup = open((folder / ".large.new").c_str(), O_RDWR | O_CREAT, 0600);
    flock(backup, LOCK_EX); // some program reads all files of the home folder, one after the other
    EXPECT_FALSE(Files::WriteAtomic(path, "new"));
    close(backup);
    unlink((folder / ".large.new").c_str());
    EXPECT_EQ(Files::ReadText(path), "old");
    EXPECT_FALSE(Files::WriteAtomic(Files::Cache(), "a folder stands there", &reason));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 2); // no left-overs
}

TEST_F(FilesTest, ReadsTextsAndLines)
{
    auto path = folder / "text";
    ASSERT_TRUE(Files::WriteAtomic(path, "\xEF\xBB\xBF"
                                         "one\r\n\ntwo"));
    EXPECT_EQ(Files::ReadText(path), "one\r\n\ntwo");
    EXPECT_THAT(*Files::ReadLines(path), ElementsAre("one", "", "two"));
    std::string lines[] = {"three", "four"}; // the cut-off line before them is closed
    ASSERT_TRUE(Files::AppendLines(path, lines));
    EXPECT_THAT(*Files::ReadLines(path), ElementsAre("one", "", "two", "three", "four"));
    EXPECT_EQ(Files::ReadText(folder), std::nullopt);
    EXPECT_EQ(Files::ReadText(folder / "none"), std::nullopt);
}

TEST_F(FilesTest, ArrangesFiles)
{
    ASSERT_TRUE(Files::CreateFolder(folder / "a" / "b"));
    for (auto name : {"log_2.log", "log_1.log", "other.log", "log_1.txt"})
        ASSERT_TRUE(Files::WriteAtomic(folder / "a" / name, name));
    EXPECT_THAT(Files::List(folder / "a", "log_*.log"), ElementsAre(folder / "a/log_1.log", folder / "a/log_2.log"));
    EXPECT_THAT(Files::ListFolders(folder / "a"), ElementsAre(folder / "a/b"));
    EXPECT_TRUE(Files::Copy(folder / "a/log_1.log", folder / "a/log_2.log"));
    EXPECT_TRUE(Files::Move(folder / "a/log_1.log", folder / "a/b/log"));
    EXPECT_FALSE(Files::Exists(folder / "a/log_1.log"));
    EXPECT_EQ(Files::ReadText(folder / "a/b/log"), Files::ReadText(folder / "a/log_2.log"));
    EXPECT_TRUE(Files::Delete(folder / "a/none"));
    EXPECT_FALSE(Files::Delete(folder / "a/b"));
    EXPECT_TRUE(Files::DeleteFolder(folder / "a"));
    EXPECT_FALSE(Files::FolderExists(folder / "a"));

    for (auto path : {"a", "Zones/Hill..2/x", "a/./b"}) EXPECT_TRUE(Files::IsSafeRelative(path)) << path;
    for (auto path : {"", "..", "a/../b", "/a", "a\\b", "../a", "a/.."})
        EXPECT_FALSE(Files::IsSafeRelative(path)) << path;
}

TEST_F(FilesTest, OneGameAtATimeSavesInAFolder)
{
    auto kept = std::filesystem::temp_directory_path() / ("folder-" + std::to_string(getpid()));
    int ready[2], end[2];
    ASSERT_TRUE(pipe(ready) == 0 && pipe(end) == 0);
    char byte = 0;
    pid_t other = fork();
    if (other == 0) {
        Files::Begin("content", kept);
        bool isTold = write(ready[1], &byte, 1) == 1 && read(end[0], &byte, 1) == 1;
        _exit(!isTold);
    }
    ASSERT_EQ(read(ready[0], &byte, 1), 1);
    EXPECT_THROW(Files::RefuseUsed(kept), std::runtime_error);
    EXPECT_THROW(Files::Begin("content", kept), std::runtime_error);
    kill(other, SIGKILL); // no farewell
    waitpid(other, nullptr, 0);
    EXPECT_NO_THROW(Files::RefuseUsed(kept));
    EXPECT_NO_THROW(Files::Begin("content", kept));
    for (int file : {ready[0], ready[1], end[0], end[1]}) close(file);
    Files::DeleteFolder(kept);
}

TEST_F(FilesTest, SavedDataOfSomebodyElseIsRefusedAtOnce)
{
    auto kept = std::filesystem::temp_directory_path() / ("others-" + std::to_string(getpid()));
    ASSERT_TRUE(Files::CreateFolder(kept / "cache"));
    ASSERT_EQ(chmod(kept.c_str(), 0555), 0);
    pid_t player = fork();
    if (player == 0) {
        if (geteuid() == 0 && setuid(65534) != 0) _exit(2); // who may do everything finds nothing closed
        try {
            Files::Begin("content", kept);
        } catch (const std::runtime_error&) {
            _exit(0);
        }
        _exit(1);
    }
    int status;
    waitpid(player, &status, 0);
    EXPECT_EQ(status, 0);
    chmod(kept.c_str(), 0755);
    Files::DeleteFolder(kept);
}

TEST_F(FilesTest, PreferencesSurviveARestart)
{
    auto kept = std::filesystem::temp_directory_path() / ("preferences-" + std::to_string(getpid()));
    auto restart = [&] {
        SessionBase::ResetAll();
        Files::Begin("content", kept);
    };
    restart();
    Preferences::Set("theme", "snow=1\n%\xED\xA0\xBD");
    Preferences::Set("old", "x");
    Preferences::SaveIfChanged();
    restart();
    EXPECT_EQ(Preferences::Get("theme"), "snow=1\n%\xED\xA0\xBD");
    Preferences::Delete("old");
    Preferences::SaveIfChanged();
    restart();
    EXPECT_EQ(Preferences::Get("old"), std::nullopt);
    EXPECT_NE(Preferences::Get("theme"), std::nullopt);
    Files::DeleteFolder(kept);
}

} // namespace
