#include "engine/animation/clip_binding.h"
#include "engine/log/log.h"

namespace engine {

ClipBinding::ClipBinding(SceneObject& root, Asset<Clip> clip) : m_root(&root), m_clip(std::move(clip))
{
    m_targets.reserve(m_clip->tracks.size());
    for (auto& track : m_clip->tracks) m_targets.push_back({&track, {}});
    FindTargets();
}

bool ClipBinding::FindTargets()
{
    bool found = false;
    for (auto& target : m_targets) {
        if (target.member || target.isRefused) continue;
        Find(target);
        found |= bool(target.member);
    }
    return found;
}

void ClipBinding::Find(Target& target)
{
    std::string_view text = target.track->target;
    auto colon = text.find(':');
    auto path = text.substr(0, colon);
    SceneObject* owner = path.empty() ? m_root.Get() : m_root->FindChild(path).Get();
    if (!owner) return;
    auto component = colon == text.npos ? std::string_view() : text.substr(colon + 1);
    std::string why;
    target.member = AnimatedMember::Find(*owner, component, target.track->member, why);
    if (target.member && size_t(target.member.Count()) != target.track->curves.size())
        why = "the member has " + std::to_string(target.member.Count()) + " numbers, the keys have " +
              std::to_string(target.track->curves.size());
    if (why.empty()) return;
    target.member = {};
    target.isRefused = true;
    Log::Error("Clip " + m_clip->Name() + " can't change \"" + target.track->target + "\" " + target.track->member +
               " below " + m_root->Path() + ": " + why + ".");
}

AnimatedMember::Numbers ClipBinding::Evaluate(const ClipTrack& track, double time)
{
    AnimatedMember::Numbers numbers;
    for (size_t i = 0; i < track.curves.size() && i < std::size(numbers.at); ++i) {
        const Curve& curve = track.curves[i];
        if (!track.isFlag) {
            numbers.at[i] = curve.Evaluate(float(time));
            continue;
        }
        numbers.at[i] = curve.Keys().front().value;
        for (auto& key : curve.Keys())
            if (key.time <= time) numbers.at[i] = key.value;
    }
    return numbers;
}

void ClipBinding::Write(double time, float weight)
{
    FindTargets();
    for (auto& [track, member, isRefused] : m_targets)
        if (auto now = member.Read()) member.Write(member.Blend(*now, Evaluate(*track, time), weight, track->isFlag));
}

} // namespace engine
