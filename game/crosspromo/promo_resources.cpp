/*
 * Fetches files from the web into a local folder and hands out decoded pictures from it. A
 * download is written to a separate incoming folder and moves to its destination after the request
 * has succeeded and the file has proved longer than a server message. A picture request looks in
 * its pool, then on disk, and starts a download as a last resort; the caller gets nothing at first
 * and has to ask again later. References are counted in the pools, so a picture handed out keeps
 * its slot until it is released. Both managers need Initialise before anything else.
 */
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
// 16 MiB, handed to the web request as its limit.
static constexpr size_t kLargestFile = 16 << 20;

// --- downloads -------------------------------------------------------------------------------------------------------

void KQXPDownloadManager::Initialise(const Files::Path& persistent)
{
    m_incoming = persistent / INCOMING_FOLDER;
    // Clears out what an earlier session may have left half-fetched.
    Files::DeleteFolder(m_incoming);
    Files::CreateFolder(m_incoming);
}

void KQXPDownloadManager::StartDownload(const std::string& localFileName, const Files::Path& folder,
                                        const std::string& uri, bool deleteDuplicateBeforeMoving,
                                        KQXPDownloadCallback callback)
{
    if (std::ranges::find(m_currentlyDownloading, localFileName) != m_currentlyDownloading.end())
        return KQXPromo::DebugLog("KQXPromoDownloadManager : File " + localFileName + " already being downloaded");
    // Entered before the routine starts, because Download takes the name out again at its end.
    m_currentlyDownloading.push_back(localFileName);
    StartRoutine(Download(localFileName, folder, uri, deleteDuplicateBeforeMoving, std::move(callback)));
}

// The arguments are taken by value: the routine lives on across the wait, when the caller's
// strings may be gone.
Routine KQXPDownloadManager::Download(std::string name, Files::Path folder, std::string uri, bool deleteDuplicate,
                                      KQXPDownloadCallback callback)
{
    auto incoming = m_incoming / name;
    WebOptions options;
    options.file = incoming;
    options.limit = kLargestFile;
    auto request = Web::Get(uri, options);
    co_await request;
    // The order matters: a failed request reaches neither the folder nor Take, so a file already
    // at the destination stays as it was.
    bool success =
        !request.HasFailed() && Files::CreateFolder(folder) && Take(incoming, folder / name, deleteDuplicate);
    if (request.HasFailed()) KQXPromo::DebugLog("Asset bundle download error: " + request.Error());
    Files::Delete(incoming);
    // The name is free before the callback runs, so the callback may start the same file again and
    // HasPendingDownloads no longer counts it.
    std::erase(m_currentlyDownloading, name);
    callback(success);
}

bool KQXPDownloadManager::Take(const Files::Path& incoming, const Files::Path& destination, bool deleteDuplicate)
{
    KQXPromo::DebugLog("KQXPromoDownloadManager : Download success. Will move file to localDestination folder.");
    if (deleteDuplicate) Files::Delete(destination);
    // 1024 bytes still count as a message and 1025 as a file. A size that can't be read counts as
    // 0 and is no success either.
    if (Files::Size(incoming).value_or(0) > kLongestMessage) return Files::Move(incoming, destination);
    KQXPromo::DebugLog("KQXPromoDownloadManager : Message from server: " + Files::ReadText(incoming).value_or(""));
    return false;
}

// --- the pool --------------------------------------------------------------------------------------------------------

KQXPromoTexturePool::Pool::iterator KQXPromoTexturePool::Find(const std::string& name)
{
    return std::ranges::find(m_pool, name, &Pool::value_type::first);
}
KQXPromoTexturePool::Pool::iterator KQXPromoTexturePool::Find(const Asset<Picture>& texture)
{
    // Peeks, as GetTexture would count a reference for each entry it looks at.
    return std::ranges::find_if(m_pool, [&](auto& entry) { return entry.second.PeekTexture() == texture; });
}

Asset<Picture> KQXPromoTexturePool::GetTextureFromResource(const std::string& name)
{
    auto entry = Find(name);
    return entry == m_pool.end() ? nullptr : entry->second.GetTexture();
}
// At a count of 0 the picture stays in the pool, ready to be handed out again, until its slot is
// needed. Null and unknown pictures are ignored, and the count doesn't fall below 0.
void KQXPromoTexturePool::ReleaseResource(const Asset<Picture>& texture)
{
    auto entry = Find(texture);
    if (texture && entry != m_pool.end() && entry->second.GetRefCount() > 0) entry->second.DecrementRefCount();
}

std::vector<std::string> KQXPromoTexturePool::GetResourcessWithNoReference() const
{
    std::vector<std::string> names;
    for (auto& [name, texture] : m_pool)
        if (texture.GetRefCount() == 0) names.push_back(name);
    return names;
}
bool KQXPromoTexturePool::FreeUpPoolSlot(const std::string& name)
{
    auto entry = Find(name);
    if (entry == m_pool.end()) return false;
    m_pool.erase(entry);
    return true;
}
void KQXPromoTexturePool::CleanResourcesWithNoReferences()
{
    // Walks over a copied list of names, since FreeUpPoolSlot erases from the vector.
    for (auto& name : GetResourcessWithNoReference()) FreeUpPoolSlot(name);
}

// --- resources -------------------------------------------------------------------------------------------------------

void KQXPResourceManager::Initialise(Ref<KQXPDownloadManager> downloads, const Files::Path& persistent, size_t icons,
                                     size_t mainImages)
{
    KQXPromo::DebugLog("KQXPromoResourceManager : Initialise");
    m_downloadManager = downloads;
    // Until this point both pools have size 0, and requests give nothing. A second call would
    // forget the references already handed out.
    m_iconImagePool = KQXPromoTexturePool(icons);
    m_mainImagePool = KQXPromoTexturePool(mainImages);
    m_localFolder = persistent / DESTINATION_FOLDER;
    Files::CreateFolder(m_localFolder);
}

void KQXPResourceManager::DownloadMetaData(const std::string& url, KQXPDownloadCallback callback)
{
    // The file name is fixed, so a second call during a download is refused, whatever its address.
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
    // The settings lie in the same folder as the pictures and would be deleted below if they
    // weren't named here.
    std::set<std::string> wanted{META_FILENAME};
    for (auto& ad : ads) wanted.insert({ad.IconTexture.LocalFileName, ad.FullScreenTexture.LocalFileName});
    for (auto& file : Files::List(m_localFolder))
        if (!wanted.contains(file.filename().string())) Files::Delete(file);
    for (auto& ad : ads)
        for (auto* texture : {&ad.IconTexture, &ad.FullScreenTexture})
            if (!Files::Exists(m_localFolder / texture->LocalFileName)) Download(*texture);
}

// Gives a picture with one reference counted, or null when it failed before, the pool is full of
// pictures in use, or the file isn't here or can't be decoded.
Asset<Picture> KQXPResourceManager::HandleTextureRequest(KQXPromoTexturePool& pool, const KQXPromoTexture& texture)
{
    auto& name = texture.LocalFileName;
    if (pool.IsResourceLoaded(name)) return pool.GetTextureFromResource(name);
    if (m_failed.contains(name)) return nullptr;
    if (!pool.PoolHasFreeSpace()) {
        auto unused = pool.GetResourcessWithNoReference();
        if (unused.empty()) return nullptr;
        // The pool keeps the order of arrival, so this drops the oldest of the unused pictures.
        pool.FreeUpPoolSlot(unused[0]);
    }
    auto file = m_localFolder / name;
    auto bytes = Files::ReadBytes(file);
    if (!bytes) {
        Download(texture);
        return nullptr;
    }
    auto picture = Picture::Decode(*bytes);
    if (!picture) { // perhaps an error page: it gets another chance later
        Files::Delete(file);
        // Remembering the name keeps the next request from fetching the same file again right
        // away; TryFailedAgain lifts this.
        m_failed.insert(name);
        return nullptr;
    }
    pool.AddResource(name, picture);
    // The entry was added with a count of 0, and this call counts the caller's reference.
    return pool.GetTextureFromResource(name);
}

} // namespace Ostrel
