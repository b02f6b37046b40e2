#include "game/crosspromo/promo_resources.h"
#include "engine/web/web.h"
#include "game/crosspromo/promo.h"

namespace Ostrel {

DESCRIBE(KQXPDownloadManager, Component) {}
DESCRIBE(KQXPResourceManager, Component) {}

static constexpr const char* DESTINATION_FOLDER = "grid";
static constexpr const char* INCOMING_FOLDER = "grid_incoming";
static constexpr const char* META_FILENAME = "settings.json";
static constexpr uint64_t kLongestMessage = 1024; // bytes; what is no longer is something that the server has to say
static constexpr size_t kLargestFile = 16 << 20;

// --- downloads -------------------------------------------------------------------------------------------------------

void KQXPDownloadManager::Initialise(const Files::Path& persistent)
{
    m_incoming = persistent / INCOMING_FOLDER;
    Files::DeleteFolder(m_incoming);
    Files::CreateFolder(m_incoming);
}

void KQXPDownloadManager::StartDownload(const std::string& localFileName, const Files::Path& folder,
                                        const std::string& uri, bool deleteDuplicateBeforeMoving,
                                        KQXPDownloadCallback callback)
{
    if (std::ranges::find(m_currentlyDownloading, localFileName) != m_currentlyDownloading.end())
        return KQXPromo::DebugLog("KQXPromoDownloadManager : File " + localFileName + " already being downloaded");
    m_currentlyDownloading.push_back(localFileName);
    StartRoutine(Download(localFileName, folder, uri, deleteDuplicateBeforeMoving, std::move(callback)));
}

Routine KQXPDownloadManager::Download(std::string name, Files::Path folder, std::string uri, bool deleteDuplicate,
                                      KQXPDownloadCallback callback)
{
    auto incoming = m_incoming / name;
    WebOptions options;
    options.file = incoming;
    options.limit = kLargestFile;
    auto request = Web::Get(uri, options);
    co_await request;
    bool success =
        !request.HasFailed() && Files::CreateFolder(folder) && Take(incoming, folder / name, deleteDuplicate);
    if (request.HasFailed()) KQXPromo::DebugLog("Asset bundle download error: " + request.Error());
    Files::Delete(incoming);
    std::erase(m_currentlyDownloading, name);
    callback(success);
}

bool KQXPDownloadManager::Take(const Files::Path& incoming, const Files::Path& destination, bool deleteDuplicate)
{
    KQXPromo::DebugLog("KQXPromoDownloadManager : Download success. Will move file to localDestination folder.");
    if (deleteDuplicate) Files::Delete(destination);
    if (Files::Size(incoming).value_or(0) > kLongestMessage) return Files::Move(incoming, destination);
    KQXPromo::DebugLog("KQXPromoDownloadManager : Message from server: " + Files::ReadText(incoming).value_or(""));
    return false;
}

// --- the pool --------------------------------------------------------------------------------------------------------

Asset<Picture> KQXPromoTexturePool::GetTextureFromResource(const std::string& name)
{
    auto entry = std::ranges::find(m_pool, name, &Entry::name);
    if (entry == m_pool.end()) return nullptr;
    ++entry->refCount;
    return entry->texture;
}
bool KQXPromoTexturePool::MakeRoom()
{
    if (m_pool.size() < m_maxPoolSize) return true;
    auto unused = std::ranges::find(m_pool, 0, &Entry::refCount);
    if (unused == m_pool.end()) return false;
    m_pool.erase(unused);
    return true;
}
void KQXPromoTexturePool::ReleaseResource(const Asset<Picture>& texture)
{
    auto entry = std::ranges::find(m_pool, texture, &Entry::texture);
    if (texture && entry != m_pool.end() && entry->refCount > 0) --entry->refCount;
}
void KQXPromoTexturePool::CleanResourcesWithNoReferences()
{
    std::erase_if(m_pool, [](auto& entry) { return entry.refCount == 0; });
}
int KQXPromoTexturePool::GetRefCount(const std::string& name) const
{
    auto entry = std::ranges::find(m_pool, name, &Entry::name);
    return entry == m_pool.end() ? -1 : entry->refCount;
}

// --- resources -------------------------------------------------------------------------------------------------------

void KQXPResourceManager::Initialise(Ref<KQXPDownloadManager> downloads, const Files::Path& persistent, size_t icons,
                                     size_t mainImages)
{
    KQXPromo::DebugLog("KQXPromoResourceManager : Initialise");
    m_downloadManager = downloads;
    m_iconImagePool = KQXPromoTexturePool(icons);
    m_mainImagePool = KQXPromoTexturePool(mainImages);
    m_localFolder = persistent / DESTINATION_FOLDER;
    Files::CreateFolder(m_localFolder);
}

void KQXPResourceManager::DownloadMetaData(const std::string& url, KQXPDownloadCallback callback)
{
    m_downloadManager->StartDownload(META_FILENAME, m_localFolder, url, true, std::move(callback));
}
std::optional<std::string> KQXPResourceManager::RequestMetaData() const
{
    return Files::ReadText(m_localFolder / META_FILENAME);
}

void KQXPResourceManager::Download(const KQXPromoTexture& texture)
{
    m_downloadManager->StartDownload(texture.LocalFileName, m_localFolder, texture.URL, false,
                                     [self = Ref(this), name = texture.LocalFileName](bool success) {
                                         if (self && !success) self->m_failed.insert(name);
                                         KQXPromo::KQXPDownloadCompleteCallback(success);
                                     });
}

void KQXPResourceManager::VerifyAdResources(const std::vector<KQXPromoAd>& ads)
{
    std::set<std::string> wanted{META_FILENAME};
    for (auto& ad : ads) wanted.insert({ad.IconTexture.LocalFileName, ad.FullScreenTexture.LocalFileName});
    for (auto& file : Files::List(m_localFolder))
        if (!wanted.contains(file.filename().string())) Files::Delete(file);
    for (auto& ad : ads)
        for (auto* texture : {&ad.IconTexture, &ad.FullScreenTexture})
            if (!Files::Exists(m_localFolder / texture->LocalFileName)) Download(*texture);
}

Asset<Picture> KQXPResourceManager::Request(KQXPromoTexturePool& pool, const KQXPromoTexture& texture)
{
    auto& name = texture.LocalFileName;
    if (auto known = pool.GetTextureFromResource(name)) return known;
    if (m_failed.contains(name) || !pool.MakeRoom()) return nullptr;
    auto file = m_localFolder / name;
    auto bytes = Files::ReadBytes(file);
    if (!bytes) {
        Download(texture);
        return nullptr;
    }
    auto picture = Picture::Decode(*bytes);
    if (!picture) { // perhaps an error page: it gets another chance later
        Files::Delete(file);
        m_failed.insert(name);
        return nullptr;
    }
    pool.AddResource(name, picture);
    return pool.GetTextureFromResource(name);
}

} // namespace Ostrel
