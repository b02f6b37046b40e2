// How and where the library's property store keeps its slots.
#pragma once
#include "engine/files/files.h"
#include "game/namespaces.h"

namespace Ostrel {

class IQXSaveMethod {
public:
    enum class FileType { Primary, Backup };
    virtual ~IQXSaveMethod() = default;
    virtual bool TryGetSaveVersion(const std::string& identifier, int64_t& version) = 0; // grows with every save
    virtual const std::vector<std::string>& GetAllSaveIdentifiers() = 0;
    virtual bool SaveData(FileType type, std::string_view content, const std::string& identifier) = 0;
    virtual bool BackupData(const std::string& identifier) = 0; // the primary file over the backup
    virtual void WipeSaveFile(const std::string& identifier) = 0;
    virtual void WipeAllSaveFiles() = 0;
    virtual std::optional<std::string> LoadData(FileType type, const std::string& identifier) = 0;
};

// Enciphered files in the persistent folder: "<name><slot>" and "<name><slot>-backup".
class QXSaveMethodEncrypted : public IQXSaveMethod {
public:
    static constexpr std::string_view BackupSuffix = "-backup";

    // Throws std::invalid_argument for a passphrase of less than 10 bytes.
    QXSaveMethodEncrypted(std::string key, std::string outputFileName);

    bool TryGetSaveVersion(const std::string& identifier, int64_t& version) override; // time of the last write
    const std::vector<std::string>& GetAllSaveIdentifiers() override;
    bool SaveData(FileType type, std::string_view content, const std::string& identifier) override;
    bool BackupData(const std::string& identifier) override;
    void WipeSaveFile(const std::string& identifier) override;
    void WipeAllSaveFiles() override;
    std::optional<std::string> LoadData(FileType type, const std::string& identifier) override;

private:
    // None for an identifier that would lead out of the folder: some come from the cloud.
    std::optional<Files::Path> PathOf(FileType type, const std::string& identifier) const;
    std::vector<Files::Path> AllFiles() const;

    std::string m_key, m_outputFileName;
    std::vector<std::string> m_saveIdentifiers;
};

} // namespace Ostrel
