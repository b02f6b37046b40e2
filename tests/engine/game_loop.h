// A headless engine for tests: steps by hand, collects what is logged, and fails the test for errors nobody announced.
#pragma once
#include "engine/app/engine.h"
#include "engine/app/time.h"
#include "engine/objects/objects.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace engine {

// An empty folder of its own, removed with all that is in it.
class TemporaryFolder {
public:
    TemporaryFolder()
    {
        std::string name = std::filesystem::temp_directory_path() / "krell-XXXXXX";
        m_path = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(m_path); }
    const std::filesystem::path& Path() const { return m_path; }
    void Write(const std::string& file, const std::string& text) const
    {
        std::filesystem::create_directories((m_path / file).parent_path());
        std::ofstream(m_path / file, std::ios::binary) << text;
    }

private:
    std::filesystem::path m_path;
};

class GameLoop {
public:
    explicit GameLoop(EngineOptions options = {})
    {
        Log::SetConsole(false);
        if (options.content == "content") {
            options.content = content.Path();
            // Texts are measured with the real fonts.
            std::error_code failed;
            std::filesystem::create_directory_symlink(std::filesystem::absolute("content/fonts"), content.Path() / "fonts", failed);
        }
        if (options.persistent.empty()) options.persistent = persistent.Path();
        if (!options.seed) options.seed = 1;
        if (options.layers.empty()) options.layers = {"Default", "UI"};
        if (options.tags.empty()) options.tags = {"MainCamera"};
        m_log = Log::Subscribe([this](const LogMessage& message) {
            if (message.type != LogType::Log) errors.push_back(message.text);
        });
        engine.emplace(std::move(options));
        Log::SetEnabled(true); // a release of the game switches it off at start
    }
    ~GameLoop()
    {
        engine.reset();
        m_log.Cut();
        for (auto& error : errors) ADD_FAILURE() << "Logged and not expected: " << error;
    }
    void Frames(int count, double seconds = 1 / 60.0)
    {
        for (int i = 0; i < count; ++i) engine->Step(seconds);
    }
    // Takes the first error that contains the text off the list; fails when there is none.
    void ExpectError(const std::string& part)
    {
        for (auto error = errors.begin(); error != errors.end(); ++error)
            if (error->find(part) != error->npos) {
                errors.erase(error);
                return;
            }
        ADD_FAILURE() << "No error speaks of: " << part;
    }

    TemporaryFolder content, persistent;
    std::vector<std::string> errors;
    std::optional<Engine> engine;

private:
    Connection m_log;
};

} // namespace engine
