// CoroutineScheduler: steps fibers only when its owner says so, by the owner's own count of frames and time.
//
// A fiber yields nothing (the next frame), an int (so many frames), a float (so much time), or the node of another one
// (its end). Frames count from 1.
#pragma once
#include "game/core/fiber.h"

namespace Ostrel {

class CoroutineNode;
using CoroutineNodeRef = std::shared_ptr<CoroutineNode>; // what StartCoroutine gives and a fiber may yield

class CoroutineNode {
public:
    explicit CoroutineNode(std::shared_ptr<IFiber> fiber) : m_fiber(std::move(fiber)) {}

    std::shared_ptr<IFiber> m_fiber;
    bool m_finished = false;
    std::optional<int> m_waitForFrame;
    std::optional<float> m_waitForTime;
    CoroutineNodeRef m_waitForCoroutine;
};

class CoroutineScheduler {
public:
    // First stepped in the next update; none for none.
    CoroutineNodeRef StartCoroutine(std::shared_ptr<IFiber> fiber);
    template<std::derived_from<IFiber> F> CoroutineNodeRef StartCoroutine(F fiber)
    {
        return StartCoroutine(std::shared_ptr<IFiber>(std::make_shared<F>(std::move(fiber))));
    }
    void AddCoroutine(CoroutineNodeRef node) { m_nodes.insert(m_nodes.begin(), std::move(node)); }
    void RemoveCoroutine(const CoroutineNodeRef& node) { std::erase(m_nodes, node); }
    void StopAllCoroutines() { m_nodes.clear(); }
    bool HasCoroutines() const { return !m_nodes.empty(); }

    // The latest started first. An exception of a fiber ends the pass and reaches the caller; the fiber stays.
    void UpdateAllCoroutines(int frame, float time);
    void UpdateCoroutine(const CoroutineNodeRef& node);

private:
    bool IsDue(CoroutineNode& node) const; // takes the wait that is over
    std::vector<CoroutineNodeRef> m_nodes;
    int m_currentFrame = 0;
    float m_currentTime = 0;
};

} // namespace Ostrel
