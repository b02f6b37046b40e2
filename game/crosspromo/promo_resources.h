// The pictures of the promoted games: fetched into the folder "grid" below the persistent one, and shown from there by
// two small pools, one for icons and one for what fills the screen.
//
//     auto icon = resources.RequestIconTexture(ad.IconTexture);    // none: not here yet, or the pool is full
//     resources.ReleaseIconTexture(icon);                          // once for each request
#pragma once
#include "engine/files/files.h"
#include "engine/render/picture.h"
#include "game/crosspromo/promo_metadata.h"

namespace Ostrel {

using KQXPDownloadCallback = std::function<void(bool success)>;

class KQXPDownloadManager : public Component {
    TYPE(KQXPDownloadManager)
public:
    void Initialise(const Files::Path& persistent);
    // A name that is on its way already is refused: that callback never comes.
    void StartDownload(const std::string& localFileName, const Files::Path& folder, const std::string& uri,
                       bool deleteDuplicateBeforeMoving, KQXPDownloadCallback callback);
    bool HasPendingDownloads() const { return !m_currentlyDownloading.empty(); }

private:
    Routine Download(std::string name, Files::Path folder, std::string uri, bool deleteDuplicate,
                     KQXPDownloadCallback callback);
    static bool Take(const Files::Path& incoming, const Files::Path& destination, bool deleteDuplicate);
    Files::Path m_incoming;
    std::vector<std::string> m_currentlyDownloading;
};

class KQXPromoRefCountedTexture {
public:
    explicit KQXPromoRefCountedTexture(Asset<Picture> texture) : m_texture(std::move(texture)) {}
    const Asset<Picture>& GetTexture() // counts a reference
    {
        ++m_refCount;
        return m_texture;
    }
    const Asset<Picture>& PeekTexture() const { return m_texture; }
    int GetRefCount() const { return m_refCount; }
    void DecrementRefCount() { --m_refCount; }

private:
    Asset<Picture> m_texture;
    int m_refCount = 0;
};

// Pictures in use and, as long as there is room, those that may be wanted again. In order of their arrival.
class KQXPromoTexturePool {
public:
    explicit KQXPromoTexturePool(size_t maxPoolSize = 0) : m_maxPoolSize(maxPoolSize) {}
    bool IsResourceLoaded(const std::string& name) { return Find(name) != m_pool.end(); }
    bool IsResourceLoaded(const Asset<Picture>& texture) { return Find(texture) != m_pool.end(); }
    Asset<Picture> GetTextureFromResource(const std::string& name); // none when it isn't here; counts a reference
    void ReleaseResource(const Asset<Picture>& texture);

    bool PoolHasFreeSpace() const { return m_pool.size() < m_maxPoolSize; }
    std::vector<std::string> GetResourcessWithNoReference() const;
    bool FreeUpPoolSlot(const std::string& name); // false when it isn't here
    void AddResource(const std::string& name, Asset<Picture> texture) { m_pool.emplace_back(name, std::move(texture)); }
    void CleanResourcesWithNoReferences();

private:
    using Pool = std::vector<std::pair<std::string, KQXPromoRefCountedTexture>>;
    Pool::iterator Find(const std::string& name);
    Pool::iterator Find(const Asset<Picture>& texture);
    size_t m_maxPoolSize;
    Pool m_pool;
};

class KQXPResourceManager : public Component {
    TYPE(KQXPResourceManager)
public:
    void Initialise(Ref<KQXPDownloadManager> downloads, const Files::Path& persistent, size_t icons, size_t mainImages);
    void DownloadMetaData(const std::string& url, KQXPDownloadCallback callback);
    std::optional<std::string> RequestMetaData() const;         // what was fetched last, perhaps in an earlier session
    void VerifyAdResources(const std::vector<KQXPromoAd>& ads); // fetches what is missing and deletes what nobody names

    Asset<Picture> RequestIconTexture(const KQXPromoTexture& texture)
    {
        return HandleTextureRequest(m_iconImagePool, texture);
    }
    Asset<Picture> RequestFullScreenTexture(const KQXPromoTexture& texture)
    {
        return HandleTextureRequest(m_mainImagePool, texture);
    }
    void ReleaseIconTexture(const Asset<Picture>& texture) { m_iconImagePool.ReleaseResource(texture); }
    void ReleaseFullScreenTexture(const Asset<Picture>& texture) { m_mainImagePool.ReleaseResource(texture); }
    void TryFailedAgain() { m_failed.clear(); }

private:
    Asset<Picture> HandleTextureRequest(KQXPromoTexturePool& pool, const KQXPromoTexture& texture);
    void Download(const KQXPromoTexture& texture);

    Files::Path m_localFolder;
    KQXPromoTexturePool m_iconImagePool, m_mainImagePool;
    Ref<KQXPDownloadManager> m_downloadManager;
    std::set<std::string> m_failed; // names that could not be had: not asked for again until the button comes back
};

} // namespace Ostrel
