// The engine's counters and markers by number, as the authored groups of the profiler name them.
#pragma once
#include "engine/profiler/profiler.h"
#include "game/namespaces.h"

namespace Krell {

using QXProfilerCategory = ProfilerCategory;

// clang-format off
#define QX_PROFILER_MARKERS(X) \
    X(None, 0) \
    X(PlayerLoop, 100) X(EditorLoop, 101) X(ProfilerCollectEditorStats, 102) \
    X(BehaviourUpdate, 200) X(DelayedRoutineCalls, 201) X(FixedBehaviourUpdate, 202) X(AfterFrameUpdate, 203) \
    X(UpdateScriptRunBehaviourUpdate, 204) \
    X(WaitForTargetFPS, 300) X(GfxPresentFrame, 301) X(GfxProcessCommands, 302) X(GfxWaitForCommands, 303) \
    X(GfxWaitForPresentOnGfxThread, 304) X(GfxWaitForRenderThread, 305) \
    X(GCAlloc, 400) X(GCCollect, 401) X(JustInTimeCompile, 402) X(UnsafeUtilityMalloc, 403) \
    X(Idle, 500) X(JobHandleComplete, 501) X(SemaphoreWaitForSignal, 502) X(WaitForJobGroupID, 503) \
    X(PhysicsFetchResults, 600) X(PhysicsInterpolation, 601) X(PhysicsProcessing, 602) \
    X(PhysicsProcessingCloth, 603) X(PhysicsProcessReports, 604) X(PhysicsSimulate, 605) \
    X(PhysicsUpdateBodies, 606) X(PhysicsUpdateCloth, 607) \
    X(SystemUsedMemory, 700) X(TotalUsedMemory, 701) X(TotalReservedMemory, 702) X(GCUsedMemory, 703) \
    X(GCReservedMemory, 704) X(GfxUsedMemory, 705) X(GfxReservedMemory, 706) X(AudioUsedMemory, 707) \
    X(AudioReservedMemory, 708) X(VideoUsedMemory, 709) X(VideoReservedMemory, 710) X(ProfilerUsedMemory, 711) \
    X(ProfilerReservedMemory, 712) X(ObjectCount, 713) X(TextureCount, 714) X(TextureMemory, 715) X(MeshCount, 716) \
    X(MeshMemory, 717) X(MaterialCount, 718) X(MaterialMemory, 719) X(AnimationClipCount, 720) \
    X(AnimationClipMemory, 721) X(AssetCount, 722) X(BasicObjectCount, 723) X(SceneObjectCount, 724) \
    X(GCAllocationInFrameCount, 725) X(GCAllocatedInFrame, 726) \
    X(SetPassCallsCount, 800) X(DrawCallsCount, 801) X(BatchesCount, 802) X(TrianglesCount, 803) \
    X(VerticesCount, 804) X(DynamicBatchedDrawCallsCount, 805) X(DynamicBatchesCount, 806) \
    X(DynamicBatchedTrianglesCount, 807) X(DynamicBatchedVerticesCount, 808) X(DynamicBatchingTime, 809) \
    X(StaticBatchedDrawCallsCount, 810) X(StaticBatchesCount, 811) X(StaticBatchedTrianglesCount, 812) \
    X(StaticBatchedVerticesCount, 813) X(InstancedBatchedDrawCallsCount, 814) X(InstancedBatchesCount, 815) \
    X(InstancedBatchedTrianglesCount, 816) X(InstancedBatchedVerticesCount, 817) X(UsedTexturesCount, 818) \
    X(UsedTexturesBytes, 819) X(RenderTexturesCount, 820) X(RenderTexturesBytes, 821) \
    X(RenderTexturesChangesCount, 822) X(UsedBuffersCount, 823) X(UsedBuffersBytes, 824) \
    X(VertexBufferUploadInFrameCount, 825) X(VertexBufferUploadInFrameBytes, 826) \
    X(IndexBufferUploadInFrameCount, 827) X(IndexBufferUploadInFrameBytes, 828) X(ShadowCastersCount, 829)
// Turns X(GCAlloc, 400) into the enumerator GCAlloc = 400. The numbers are written out so that an
// entry can be put in anywhere without shifting the others; giving an existing entry another
// number would make authored groups point at something else.
#define VALUE_(name, number) name = number,
// Turns the same entry into {"GCAlloc", 400}. Text and enumerator come from one list and cannot
// drift apart, but GetName() builds its result from this text, so renaming a member also changes
// the statistic's name.
#define MEMBER_OF_(name, number) {#name, number},
// clang-format on
enum class QXProfilerMarker { QX_PROFILER_MARKERS(VALUE_) };
// The numbers have gaps, so a position in this table is not a value: PlayerLoop is the second
// entry and has the number 100.
inline constexpr EnumMember kProfilerMarkers[] = {QX_PROFILER_MARKERS(MEMBER_OF_)};
ENUM_TABLE(QXProfilerMarker, kProfilerMarkers)
#undef VALUE_
#undef MEMBER_OF_

namespace QXProfilerMarkerConverter {
// The number picks the form: below 700 a known first part is split off with a dot, from 700 on the
// member is split into words. GCUsedMemory (703) gives "GC Used Memory" but would give
// "GC.UsedMemory" below 700, so a new counter needs a number from 700 up. "Set" and "Animation"
// stay joined to what follows: SetPassCallsCount gives "SetPass Calls Count".
std::string GetName(QXProfilerMarker marker); // "Total Used Memory", "Physics.Simulate"; empty for None
}

} // namespace Krell
