#include "game/track/track_resources_manager.h"
#include "engine/app/app.h"
#include "engine/app/random.h"
#include "engine/base/text.h"
#include "engine/content/resources.h"
#include "engine/objects/template_builder.h"
#include "engine/render/quality.h"
#include "engine/render/render_settings.h"
#include "game/foundation/device_classes.h"
#include "game/track/bounds_extender.h"
#include "game/track/scenic_segment.h"
#include "game/track/skybox_controller.h"

namespace Velox::Track {

DESCRIBE(TrackResourcesManager, SingletonComponent) { MEMBERS(m_trackPools, m_objectPools, m_speedDescriptor) }

using Feature = SupportedFeatures::FeatureType;
static bool Has(Feature feature) { return SupportedFeatures::IsFeatureSupported(feature); }

// --- life ------------------------------------------------------------------------------------------------------------

static Session<std::vector<std::string>> s_specialZones;
static Session<Signal<const TrackResourcesZoneData&>> s_zoneLoaded;

const std::vector<std::string>& TrackResourcesManager::NormalZones()
{
    static const std::vector<std::string> zones{"Zone1", "Zone4", "Zone2", "Zone1", "Zone4_valentines", "Zone2"};
    return zones;
}
std::vector<std::string>& TrackResourcesManager::SpecialZones() { return *s_specialZones; }

void TrackResourcesManager::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    s_trackPools = m_trackPools;
    s_objectPools = m_objectPools;
}

void TrackResourcesManager::OnStart()
{
    if (Instance() == this) StartRoutine(LoadZone(Random::Int(0, int(NormalZones().size())), NormalZones()));
}

void TrackResourcesManager::OnDestroy()
{
    if (Instance() == this) {
        s_isLoaded = false;
        s_trackPools = nullptr;
        s_objectPools = nullptr;
    }
    SceneSingleton::OnDestroy();
}

Connection TrackResourcesManager::OnZoneLoaded(std::function<void(const TrackResourcesZoneData&)> listener)
{
    if (auto manager = Instance(); manager && IsLoaded() && manager->m_zoneData) listener(*manager->m_zoneData);
    return s_zoneLoaded->Add(std::move(listener));
}

Ref<SpeedDescriptor> TrackResourcesManager::GetSpeedDescriptor() const
{
    return m_overridingSpeedDescriptor ? m_overridingSpeedDescriptor : m_speedDescriptor;
}

// --- the order of zones ----------------------------------------------------------------------------------------------

int TrackResourcesManager::GetNextZone() const
{
    return m_zoneIndex + 1 < int(m_currentZones.size()) ? m_zoneIndex + 1 : 0;
}

void TrackResourcesManager::RebaseZone(int, const std::vector<std::string>& zones)
{
    auto found = std::ranges::find(zones, CurrentZoneID());
    if (found == zones.end()) return;
    int index = int(found - zones.begin());
    m_currentZones = zones;
    m_zoneIndex = index;
}

const std::string& TrackResourcesManager::CurrentZoneID() const
{
    static const std::string none;
    return size_t(m_zoneIndex) < m_currentZones.size() ? m_currentZones[size_t(m_zoneIndex)] : none;
}

// --- what suits the device -------------------------------------------------------------------------------------------

std::string TrackResourcesManager::GetRequiredZoneDataName(std::string_view zone)
{
    auto device = SupportedDevices::getCurrentDeviceType();
    bool ultraLow = device == SupportedDevices::Type::iPhone4 || device == SupportedDevices::Type::AndroidUltraLo;
    bool low = Quality::Current() == Quality::Levels().front();
    return std::string(zone) + (ultraLow ? "_data_ultralow" : low ? "_data_low" : "_data");
}
std::string TrackResourcesManager::GetRequiredScenicDataName(std::string_view zone)
{
    return std::string(zone) + (Has(Feature::HighEndScenics)  ? "_scenic_data"
                                : Has(Feature::LowEndScenics) ? "_scenic_data_low"
                                                              : "_scenic_data_ultralow");
}
std::string TrackResourcesManager::GetRequiredTracksDataName(std::string_view zone)
{
    return std::string(zone) + (Has(Feature::HighEndTrackPieces) ? "_tracks_data" : "_tracks_data_low");
}

// --- loading ---------------------------------------------------------------------------------------------------------

// Ends with the routine that took it, also when that is stopped.
class TrackResourcesManager::Turn {
public:
    explicit Turn(TrackResourcesManager& manager) : m_manager(&manager) { manager.m_busy = true; }
    Turn(const Turn&) = delete;
    ~Turn()
    {
        if (m_manager) m_manager->m_busy = false;
    }

private:
    Ref<TrackResourcesManager> m_manager;
};

template<class T> static Asset<T> LoadZoneAsset(const std::string& name) { return Resources::Load<T>("zones/" + name); }

// Zone names also come from outside: only these characters can become part of a path.
static bool IsZoneName(std::string_view name)
{
    return !name.empty() && std::ranges::all_of(name, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
    });
}

Routine TrackResourcesManager::LoadZone(int zoneIndex, std::vector<std::string> zones)
{
    auto isFree = [this] { return !m_busy; };
    co_await Until(isFree);
    Turn turn(*this);
    if (m_zoneData) co_await UnloadStepByStep();
    LoadCommonData();
    std::string likely = zones.empty() ? "" : zones[size_t(std::max(zoneIndex, 0)) % zones.size()];
    if (IsZoneName(likely)) { // behind the portrait of who runs on, which moves
        co_await ReadStepByStep(GetRequiredScenicDataName(likely), 1);
        co_await ReadStepByStep(GetRequiredTracksDataName(likely), 4);
        co_await ReadStepByStep(GetRequiredZoneDataName(likely), 4);
    }
    LoadFirstGoodZone(zoneIndex, zones);
    if (!m_zoneData) co_return;
    CollectTemplates();
    LoadSkybox();
    BuildZonePools();
    s_zoneLoaded->Fire(*m_zoneData);
    auto arePrepared = [this] { return !m_objectPools || m_objectPools->AreAllTemplatePoolsPrepared(); };
    co_await Until(arePrepared);
    s_isLoaded = true;
}

// All that a data file names would take the time of several frames.
Routine TrackResourcesManager::ReadStepByStep(std::string data, int templatesAFrame)
{
    int read = 0;
    for (auto& name : Resources::TextsIn("zones/" + data))
        if (Resources::Load<Template>(name) && ++read % templatesAFrame == 0) co_await NextFrame();
    LoadZoneAsset<AssetObject>(data);
    co_await NextFrame();
}

void TrackResourcesManager::LoadCommonData()
{
    if (!m_commonData) {
        m_commonData = LoadZoneAsset<TrackResourcesZoneData>("Common_data");
        if (m_commonData)
            BuildObstaclePools(*m_commonData);
        else
            Log::Error("There is no common zone data \"zones/Common_data\"");
    }
    if (!m_commonTrackData) {
        m_commonTrackData = LoadZoneAsset<TrackResourcesTrackData>(GetRequiredTracksDataName("Common"));
        if (m_commonTrackData)
            BuildPiecePools(*m_commonTrackData);
        else
            Log::Error("There is no common track data \"zones/" + GetRequiredTracksDataName("Common") + "\"");
    }
}

void TrackResourcesManager::LoadFirstGoodZone(int zoneIndex, const std::vector<std::string>& zones)
{
    for (auto* list : {&zones, &NormalZones()})
        for (int i = 0, count = int(list->size()); i < count; ++i) {
            int index = list == &zones ? (std::max(zoneIndex, 0) + i) % count : i;
            if (!LoadZoneData((*list)[size_t(index)])) continue;
            m_zoneIndex = index;
            if (&m_currentZones != list) m_currentZones = *list;
            return;
        }
    Log::Error("No zone can be loaded, neither of the list that was asked for nor of the normal one");
}

bool TrackResourcesManager::LoadZoneData(const std::string& zone)
{
    if (IsZoneName(zone)) {
        m_zoneData = LoadZoneAsset<TrackResourcesZoneData>(GetRequiredZoneDataName(zone));
        m_scenicData = LoadZoneAsset<TrackResourcesScenicData>(GetRequiredScenicDataName(zone));
        m_zoneTrackData = LoadZoneAsset<TrackResourcesTrackData>(GetRequiredTracksDataName(zone));
        if (m_zoneData && m_zoneTrackData) return true;
    }
    m_zoneData = nullptr;
    m_scenicData = nullptr;
    m_zoneTrackData = nullptr;
    Log::Error("The zone \"" + zone + "\" has no data; the next one takes its place");
    return false;
}

template<class T> static void Collect(const std::vector<Asset<Template>>& templates, std::vector<Ref<T>>& all)
{
    for (auto& source : templates)
        if (auto part = source ? source->Get<T>() : nullptr) all.push_back(part);
}

void TrackResourcesManager::CollectTemplates()
{
    m_allPieces.clear();
    m_allObstacles.clear();
    if (m_commonTrackData) Collect(m_commonTrackData->m_zonePieces, m_allPieces);
    Collect(m_zoneTrackData->m_zonePieces, m_allPieces);
    if (m_commonData) Collect(m_commonData->m_zoneObstacles, m_allObstacles);
    Collect(m_zoneData->m_zoneObstacles, m_allObstacles);
}

const std::vector<Asset<Template>>& TrackResourcesManager::ZoneScenicPieces() const
{
    static const std::vector<Asset<Template>> none;
    return m_scenicData ? m_scenicData->m_zoneScenics : none;
}

void TrackResourcesManager::LoadSkybox()
{
    auto& source = m_zoneData->m_skyboxController;
    if (!source) return;
    if (Has(Feature::SkyboxEnabled)) {
        m_skybox = &Copy(source);
        m_skybox->SetName("Skybox");
    } else if (auto controller = source->Get<SkyboxController>())
        Rendering().sky = controller->m_lowSkyboxMaterial;
}

// --- unloading -------------------------------------------------------------------------------------------------------

Routine TrackResourcesManager::UnLoadZone()
{
    auto isFree = [this] { return !m_busy; };
    co_await Until(isFree);
    Turn turn(*this);
    if (m_zoneData) co_await UnloadStepByStep();
}

Routine TrackResourcesManager::UnloadStepByStep()
{
    s_isLoaded = false;
    DeletePools(ZoneScenicPieces());
    m_scenicData = nullptr;
    co_await NextFrame();
    DeletePools(m_zoneData->m_zoneObstacles);
    co_await NextFrame();
    DeletePools(m_zoneTrackData->m_zonePieces);
    m_zoneTrackData = nullptr;
    co_await NextFrame();
    m_allPieces.clear();
    m_allObstacles.clear();
    Destroy(m_skybox);
    m_zoneData = nullptr;
    co_await NextFrame();
    if (SupportedDevices::getCurrentDeviceType() != SupportedDevices::Type::iPhone4) Resources::ReleaseUnused();
    co_await NextFrame();
}

// --- pools -----------------------------------------------------------------------------------------------------------

Ref<SceneObject> TrackResourcesManager::Spawn(const SceneObject& templateRoot)
{
    auto manager = Instance();
    if (!manager || !manager->m_trackPools) return nullptr;
    auto pool = manager->m_poolOf.find(&templateRoot);
    return pool == manager->m_poolOf.end() ? nullptr : manager->m_trackPools->Spawn(pool->second);
}

int TrackResourcesManager::GuessPoolSize(const TrackPiece& piece)
{
    int size = piece.m_type == TrackPiece::Type::Tunnel ? 9
               : TrackPiece::IsTurn(piece.m_type)       ? 1
               : TrackPiece::IsSlope(piece.m_type)      ? 4
                                                        : 8;
    if (piece.m_lane == TrackPiece::Lane::Any) size *= 3;
    if (piece.m_isOnlySecondLevel) size = (size + 1) / 2;
    return size;
}

int TrackResourcesManager::GuessPoolSize(const TrackObstacle& obstacle)
{
    auto guess = [&] {
        switch (obstacle.m_type) {
        case TrackObstacle::Type::Block:
        case TrackObstacle::Type::Low: return 12;
        case TrackObstacle::Type::Medium: return 11;
        case TrackObstacle::Type::High: return 8;
        case TrackObstacle::Type::Trap:
        case TrackObstacle::Type::Mine: return 25;
        default: return 6;
        }
    };
    return obstacle.m_lane == TrackPiece::Lane::Any ? guess() : (guess() + 2) / 3;
}

void TrackResourcesManager::KillExcessiveSceneObjects(SceneObject& object)
{
    for (int i = object.ChildCount() - 1; i >= 0; --i) {
        auto child = object.Child(i);
        KillExcessiveSceneObjects(*child);
        if (child->ChildCount() == 0 && child->Components().empty()) DestroyNow(*child);
    }
}

void TrackResourcesManager::BuildZonePools()
{
    BuildPiecePools(*m_zoneTrackData);
    BuildObstaclePools(*m_zoneData);
    BuildScenicPools();
}

static int InitialSize(int guess) { return Has(Feature::EmptyTrackPoolsAtStart) ? 0 : guess; }

void TrackResourcesManager::BuildPiecePools(const TrackResourcesTrackData& data)
{
    for (auto& source : data.m_zonePieces)
        if (auto piece = source ? source->Get<TrackPiece>() : nullptr)
            AddPool(source, InitialSize(GuessPoolSize(*piece)));
}

void TrackResourcesManager::BuildObstaclePools(const TrackResourcesZoneData& data)
{
    for (auto& source : data.m_zoneObstacles) {
        auto obstacle = source ? source->Get<TrackObstacle>() : nullptr;
        if (source) AddPool(source, InitialSize(obstacle ? GuessPoolSize(*obstacle) : 1));
    }
}

// Leaves only what has to be seen: floors and track, and what these hang on.
static Asset<Template> WithoutDecoration(const Template& source)
{
    auto root = TemplateBuilder::CopyTree(source.Root());
    const int kept[] = {App::LayerByName("ScenicFloor"), App::LayerByName("Track"), App::LayerByName("JunctionTrack")};
    auto prune = [&](auto& self, SceneObject& object) -> void {
        for (auto& child : object.Children()) self(self, *child);
        TemplateBuilder::RemoveChildren(object, [&](const SceneObject& child) {
            return child.ChildCount() == 0 && std::ranges::find(kept, child.Layer()) == std::end(kept);
        });
    };
    prune(prune, *root);
    return std::make_shared<Template>(std::move(root));
}

void TrackResourcesManager::BuildScenicPools()
{
    using Behaviour = zrTemplatePool::PoolProperties::Behaviour;
    std::vector<Mesh*> extended;
    for (auto& source : ZoneScenicPieces()) {
        auto scenic = source ? source->Get<ScenicSegment>() : nullptr;
        if (!scenic) continue;
        if (Has(Feature::TrackBendShader))
            for (auto& extender : source->Root().GetAllBelow<BoundsExtender>(true)) extender->ExtendBounds(extended);
        zrTemplatePool::PoolProperties pool;
        pool.m_poolName = ToLower(Trim(source->Root().Name()));
        pool.m_template = Has(Feature::DenseScenics) ? source : WithoutDecoration(*source);
        pool.m_behaviour = Behaviour(int(Behaviour::ExpandIfFull) | int(Behaviour::ActiveForOneFrame));
        pool.m_keepObjectsEnabled = true;
        pool.m_initialSize = scenic->m_type == ScenicSegment::Type::Straight ? 4 : 1;
        m_poolOf[&source->Root()] = m_trackPools->AddPool(pool);
    }
}

void TrackResourcesManager::AddPool(const Asset<Template>& source, int initialSize)
{
    zrTemplatePool::PoolProperties pool;
    pool.m_poolName = ToLower(Trim(source->Root().Name()));
    pool.m_template = source;
    pool.m_behaviour = zrTemplatePool::PoolProperties::Behaviour::ExpandIfFull;
    pool.m_initialSize = initialSize;
    m_poolOf[&source->Root()] = m_trackPools->AddPool(pool);
}

void TrackResourcesManager::DeletePools(const std::vector<Asset<Template>>& templates)
{
    for (auto source = templates.rbegin(); source != templates.rend(); ++source) {
        auto pool = *source ? m_poolOf.find(&(*source)->Root()) : m_poolOf.end();
        if (pool == m_poolOf.end()) continue;
        m_trackPools->DeletePool(pool->second);
        m_poolOf.erase(pool);
    }
}

} // namespace Velox::Track
