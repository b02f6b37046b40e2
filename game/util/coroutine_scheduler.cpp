#include "game/util/coroutine_scheduler.h"

namespace Ostrel {

CoroutineNodeRef CoroutineScheduler::StartCoroutine(std::shared_ptr<IFiber> fiber)
{
    if (!fiber) return nullptr;
    AddCoroutine(std::make_shared<CoroutineNode>(std::move(fiber)));
    return m_nodes.front();
}

bool CoroutineScheduler::IsDue(CoroutineNode& node) const
{
    if (node.m_waitForFrame) {
        if (*node.m_waitForFrame > m_currentFrame) return false;
    } else if (node.m_waitForTime) {
        if (*node.m_waitForTime > m_currentTime) return false;
    } else if (node.m_waitForCoroutine && !node.m_waitForCoroutine->m_finished)
        return false;
    node.m_waitForFrame.reset();
    node.m_waitForTime.reset();
    node.m_waitForCoroutine = nullptr;
    return true;
}

void CoroutineScheduler::UpdateAllCoroutines(int frame, float time)
{
    m_currentFrame = frame;
    m_currentTime = time;
    auto nodes = m_nodes; // those started meanwhile come with the next update
    for (auto& node : nodes)
        if (std::ranges::find(m_nodes, node) != m_nodes.end() && IsDue(*node)) UpdateCoroutine(node);
}

void CoroutineScheduler::UpdateCoroutine(const CoroutineNodeRef& node)
{
    if (!node->m_fiber->MoveNext()) {
        node->m_finished = true;
        RemoveCoroutine(node);
        return;
    }
    const Value& yielded = node->m_fiber->Current();
    if (yielded.IsNone())
        node->m_waitForFrame = m_currentFrame + 1;
    else if (auto* frames = yielded.As<int>())
        node->m_waitForFrame = m_currentFrame + *frames;
    else if (auto* seconds = yielded.As<float>())
        node->m_waitForTime = m_currentTime + *seconds;
    else if (auto* other = yielded.As<CoroutineNodeRef>())
        node->m_waitForCoroutine = *other;
    else
        throw std::invalid_argument("CoroutineScheduler: Unexpected coroutine yield type: " +
                                    std::string(yielded.Type()->name));
}

} // namespace Ostrel
