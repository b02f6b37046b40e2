// TrackResourcesManager: loads one zone at a time and keeps the pools from which the tracks are built.
//
// Each template of the zone and of the common set, which always stays, has a pool of its own name. One load or unload
// runs at a time; a later one waits its turn.
#pragma once
#include "engine/app/session.h"
#include "engine/base/signal.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/template_pool.h"
#include "game/track/speed_descriptor.h"
#include "game/track/track_obstacle.h"
#include "game/track/zone_data.h"

namespace Velox::Track {
REFLECTED_NAMESPACE("Velox.Track")

using Velox::Utils::SpeedDescriptor;

class TrackResourcesManager : public SceneSingleton<TrackResourcesManager> {
    TYPE(TrackResourcesManager)
public:
    static const std::vector<std::string>& NormalZones(); // the order of zones in ordinary runs
    static std::vector<std::string>& SpecialZones();      // of the event that is being played; empty without

    // --- zones
    // Names that can't be loaded are passed over: the following ones are tried, then the normal list.
    Routine LoadZone(int zoneIndex, std::vector<std::string> zones);
    Routine UnLoadZone();
    static bool IsLoaded() { return *s_isLoaded; }
    int GetNextZone() const; // its index; the list wraps
    // Makes the list the current one if the current zone is in it.
    void RebaseZone(int zoneIndex, const std::vector<std::string>& zones);
    int CurrentZoneIndex() const { return m_zoneIndex; }
    const std::vector<std::string>& CurrentZones() const { return m_currentZones; }
    const std::string& CurrentZoneID() const; // empty before the first load

    // Told whenever a zone's data and pools are in place; while one is loaded also at once. For lighting, music, the
    // world's bend, scenery.
    static Connection OnZoneLoaded(std::function<void(const TrackResourcesZoneData&)> listener);

    // --- what tracks are built from; none and empty before the first load
    static Ref<zrTemplatePool> TrackPools() { return *s_trackPools; } // segments, sections, pieces, obstacles, scenery
    static Ref<zrTemplatePool> ObjectPools() { return *s_objectPools; } // track objects
    // An instance of a zone's template, from its pool. None for other templates.
    static Ref<SceneObject> Spawn(const SceneObject& templateRoot);
    const std::vector<Ref<TrackPiece>>& Pieces() const { return m_allPieces; } // templates: common ones first
    const std::vector<Ref<TrackObstacle>>& Obstacles() const { return m_allObstacles; }
    const std::vector<Asset<Template>>& ZoneScenicPieces() const;
    Ref<SceneObject> Skybox() const { return m_skybox; }

    // --- the speed profile in force
    Ref<SpeedDescriptor> GetSpeedDescriptor() const;
    void OverrideSpeedDescriptor(Ref<SpeedDescriptor> descriptor) { m_overridingSpeedDescriptor = descriptor; }
    void ClearOverrideSpeedDescriptor() { m_overridingSpeedDescriptor = nullptr; }

    // --- names of the assets that suit this device
    static std::string GetRequiredZoneDataName(std::string_view zone);
    static std::string GetRequiredScenicDataName(std::string_view zone);
    static std::string GetRequiredTracksDataName(std::string_view zone);
    // How many instances a template's pool begins with.
    static int GuessPoolSize(const TrackPiece& piece);
    static int GuessPoolSize(const TrackObstacle& obstacle);

    // Destroys everything below that is nothing but a place: no components, no children left.
    static void KillExcessiveSceneObjects(SceneObject& object);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    class Turn; // to load or unload: one at a time
    void LoadCommonData();
    void LoadFirstGoodZone(int zoneIndex, const std::vector<std::string>& zones);
    bool LoadZoneData(const std::string& zone);
    void LoadSkybox();
    void CollectTemplates();
    void BuildZonePools();
    void BuildPiecePools(const TrackResourcesTrackData& data);
    void BuildObstaclePools(const TrackResourcesZoneData& data);
    void BuildScenicPools();
    void AddPool(const Asset<Template>& source, int initialSize);
    void DeletePools(const std::vector<Asset<Template>>& templates);
    Routine UnloadStepByStep();
    Routine ReadStepByStep(std::string data, int templatesAFrame);

    Asset<TrackResourcesZoneData> m_commonData, m_zoneData;
    Asset<TrackResourcesTrackData> m_commonTrackData, m_zoneTrackData;
    Asset<TrackResourcesScenicData> m_scenicData;
    int m_zoneIndex = 0;
    std::vector<std::string> m_currentZones;
    std::vector<Ref<TrackPiece>> m_allPieces;
    std::vector<Ref<TrackObstacle>> m_allObstacles;
    Ref<SceneObject> m_skybox;
    Ref<zrTemplatePool> m_trackPools, m_objectPools;
    Ref<SpeedDescriptor> m_speedDescriptor, m_overridingSpeedDescriptor;
    std::unordered_map<const SceneObject*, zrTemplatePool::PoolIdentifier> m_poolOf; // by the template's root
    bool m_busy = false;                                                             // a load or unload is under way

    static inline Session<bool> s_isLoaded;
    static inline Session<Ref<zrTemplatePool>> s_trackPools, s_objectPools;
};

} // namespace Velox::Track

namespace Krell {
using Velox::Track::TrackResourcesManager;
}
