#include "game/ui/widgets/recycling_list.h"
#include "game/core/output.h"
#include "game/util/transform_utils.h"

namespace Ostrel::UI {

DESCRIBE(QXRecyclingElement, Component) {}
DESCRIBE(QXRecyclingScrollRect, Component)
{
    MEMBERS(m_listEntryTemplate, m_scrollRect, m_content, m_externalPadding, m_spacing, m_regenerateOnSizeChanged,
            m_allowance, m_resizeOffset, OnObjectsInitialised, RefreshView, ReloadAllData, Clear, MarkDirty)
}
DESCRIBE(QXVerticalRecyclingList, QXRecyclingScrollRect) { MEMBERS(m_internalPadding, m_childAlignment) }

// --- fitting the elements to the view --------------------------------------------------------------------------------

bool QXRecyclingScrollRect::IsSetUp()
{
    if (!m_scrollRect) m_scrollRect = Get<ScrollView>();
    if (!m_content && m_scrollRect) m_content = m_scrollRect->content;
    std::string missing;
    if (!m_scrollRect || !m_scrollRect->content || !m_scrollRect->Viewport().GetRect())
        missing = "a ScrollView with a content";
    else if (!m_content || !m_content->GetRect())
        missing = "an m_content with a rectangle";
    else if (!m_listEntryTemplate || !m_listEntryTemplate->Get<QXRecyclingElement>() ||
             !m_listEntryTemplate->Root().GetRect() || ElementSize() + m_spacing <= 0)
        missing = "an m_listEntryTemplate with a size and a component for its entry";
    if (!missing.empty() && !std::exchange(m_isBroken, true))
        QXOutput::LogError("The list on \"" + Owner().Path() + "\" needs " + missing + ".", this);
    return missing.empty();
}

void QXRecyclingScrollRect::OnEnable()
{
    if (!IsSetUp()) return;
    StartRoutine(SetupAtEndOfFrame());
    m_scrollRect->onChanged.Add(*this, &QXRecyclingScrollRect::RefreshView);
}
void QXRecyclingScrollRect::OnDisable()
{
    m_isDirty = false; // a setup under way has ended with the object
    if (m_scrollRect) m_scrollRect->onChanged.Remove(*this, &QXRecyclingScrollRect::RefreshView);
}
void QXRecyclingScrollRect::OnRectChanged()
{
    if (m_regenerateOnSizeChanged) MarkDirty();
}

void QXRecyclingScrollRect::MarkDirty()
{
    if (m_isDirty || !Owner().IsActive() || !IsSetUp()) return;
    m_isDirty = true;
    StartRoutine(SetupAtEndOfFrame());
}

Routine QXRecyclingScrollRect::SetupAtEndOfFrame()
{
    AdjustSizeToFitContents();
    co_await NextFrame(); // layouts settle the view
    co_await NextFrame();
    SetupContent();
    RefreshView();
    m_isDirty = false;
}

void QXRecyclingScrollRect::AdjustSizeToFitContents()
{
    int places = DataCount() + m_resizeOffset;
    SetContentSize(StartPadding() + EndPadding() + ElementSize() * float(places) +
                   m_spacing * float(std::max(0, places - 1)));
}

void QXRecyclingScrollRect::SetupContent()
{
    m_maxObjectsRequired = int((ViewportSize() + 2 * m_allowance) / (ElementSize() + m_spacing)) + 2;
    int missing = std::min(m_maxObjectsRequired, DataCount()) - int(m_objects.size());
    if (missing < 0) {
        RemoveObjects(-missing);
        return;
    }
    bool isBeyond = LimitFirstEntry(int(m_objects.size()));
    int after = std::clamp(DataCount() - m_indexOfFirstEntry - int(m_objects.size()), 0, missing);
    AddObjects(after, true);
    AddObjects(missing - after, false);
    if (isBeyond) ReloadAllData();
}

// The entries may have become fewer while there were no elements. So many have to find one from there on.
bool QXRecyclingScrollRect::LimitFirstEntry(int elements)
{
    int limited = std::clamp(m_indexOfFirstEntry, 0, std::max(0, DataCount() - elements));
    return std::exchange(m_indexOfFirstEntry, limited) != limited;
}

// --- the ring --------------------------------------------------------------------------------------------------------

void QXRecyclingScrollRect::Bind(int place, int entry)
{
    auto& element = m_objects[size_t((m_indexOfFirstObject + place) % int(m_objects.size()))];
    ShowEntry(*element, entry);
    SetChildPosition(*element, StartPadding() + (ElementSize() + m_spacing) * float(entry));
}

void QXRecyclingScrollRect::AddObjects(int count, bool atEnd)
{
    if (count <= 0) return;
    // What stands right before the first element of the ring is its last one.
    for (int i = 0; i < count; ++i) {
        auto& element = Instantiate();
        int at = m_indexOfFirstObject + (atEnd ? i : 0);
        element.Owner().SetName(m_listEntryTemplate->Root().Name() + std::to_string(at));
        m_objects.insert(m_objects.begin() + at, &element);
    }
    int before = int(m_objects.size()) - count;
    if (atEnd && before > 0)
        m_indexOfFirstObject += count;
    else if (!atEnd)
        m_indexOfFirstEntry -= count;
    for (int i = 0; i < count; ++i) {
        int place = atEnd ? before + i : i;
        Bind(place, m_indexOfFirstEntry + place);
    }
    OnObjectsInitialised.Fire();
}

void QXRecyclingScrollRect::RemoveObjects(int count)
{
    int before = std::min(m_indexOfFirstObject, count);
    auto remove = [&](int first, int last) {
        for (int i = first; i < last; ++i)
            if (m_objects[size_t(i)]) Destroy(*m_objects[size_t(i)]);
        m_objects.erase(m_objects.begin() + first, m_objects.begin() + last);
    };
    remove(int(m_objects.size()) - (count - before), int(m_objects.size()));
    remove(m_indexOfFirstObject - before, m_indexOfFirstObject);
    m_indexOfFirstObject -= before;
}

void QXRecyclingScrollRect::Clear()
{
    while (!m_objects.empty()) {
        if (m_objects.back()) Destroy(*m_objects.back());
        m_objects.pop_back();
    }
    m_indexOfFirstEntry = m_indexOfFirstObject = 0;
}

QXRecyclingElement& QXRecyclingScrollRect::Instantiate()
{
    return *Copy(m_listEntryTemplate, m_content.Get()).Get<QXRecyclingElement>();
}
void QXRecyclingScrollRect::Destroy(QXRecyclingElement& element)
{
    element.Owner().SetActive(false); // it is gone by the end of the frame, and not to be seen until then
    engine::Destroy(element.Owner());
}

// --- scrolling -------------------------------------------------------------------------------------------------------

void QXRecyclingScrollRect::RefreshView()
{
    if (m_scrollRect) PositionChanged(m_scrollRect->Position());
}

int QXRecyclingScrollRect::IndexOfFirstVisible(Vector2 normalizedPosition) const
{
    float hidden = std::max(0.f, ContentSize() - ViewportSize());
    float scrolled = (1 - GetNormalizedPositionOnAxis(normalizedPosition)) * hidden;
    float before = StartPadding() + m_externalPadding.x + m_allowance + ElementSize();
    int index = int(std::ceil((scrolled - before) / (ElementSize() + m_spacing)));
    return std::clamp(index, 0, std::max(0, DataCount() - int(m_objects.size()))); // every element has an entry
}

void QXRecyclingScrollRect::PositionChanged(Vector2 normalizedPosition)
{
    if (DataCount() == 0) return;
    int count = int(m_objects.size()), delta = IndexOfFirstVisible(normalizedPosition) - m_indexOfFirstEntry;
    if (count > 0 && delta != 0) {
        m_indexOfFirstEntry += delta;
        m_indexOfFirstObject = ((m_indexOfFirstObject + delta) % count + count) % count;
        int moved = std::min(std::abs(delta), count), first = delta > 0 ? count - moved : 0;
        for (int i = first; i < first + moved; ++i) Bind(i, m_indexOfFirstEntry + i);
        OnObjectsInitialised.Fire();
    }
    for (size_t i = 0; i < m_objects.size(); ++i)
        if (m_objects[i]) m_objects[i]->OnScroll();
}

void QXRecyclingScrollRect::ReloadAllData()
{
    for (int i = 0; i < int(m_objects.size()); ++i) Bind(i, m_indexOfFirstEntry + i);
    OnObjectsInitialised.Fire();
}

void QXRecyclingScrollRect::EntriesChanged(bool resetScroll)
{
    if (!IsSetUp()) return;
    AdjustSizeToFitContents();
    int missing = std::min(m_maxObjectsRequired, DataCount()) - int(m_objects.size());
    if (missing < 0) RemoveObjects(-missing);
    if (missing < 0 || resetScroll) ScrollRectExtensions::ResetScroll(m_scrollRect.Get());
    LimitFirstEntry(int(m_objects.size()) + std::max(missing, 0));
    AddObjects(missing, true);
    RefreshView();
    ReloadAllData();
}

// --- from top to bottom ----------------------------------------------------------------------------------------------

void QXVerticalRecyclingList::SetContentSize(float size)
{
    m_scrollRect->content->GetRect()->SetExtent(1, size + m_externalPadding.x + m_externalPadding.y);
    if (m_content != m_scrollRect->content) m_content->GetRect()->SetExtent(1, size);
}

void QXVerticalRecyclingList::SetChildPosition(QXRecyclingElement& child, float position)
{
    float x = m_childAlignment == HorizontalAlignment::Left    ? m_internalPadding.left
              : m_childAlignment == HorizontalAlignment::Right ? -m_internalPadding.right
                                                               : 0;
    child.RectTransform()->SetAnchoredPosition({x, -position});
}

} // namespace Ostrel::UI
