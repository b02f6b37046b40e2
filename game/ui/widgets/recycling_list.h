// Recycling lists: any number of entries in a scroll view, shown by the few elements that fit into it. What scrolls out
// on one side comes back on the other with another entry; scrolling makes no objects and asks for no memory.
//
//     class CountryRow : public QXRecyclingScrollRectElement<Country> {
//         TYPE(CountryRow)
//     public:
//         void Initialise(const Country& country) override { m_label->text = country.name; }
//         ...
//     };
//     DESCRIBE(CountryRow, QXRecyclingElement) { MEMBERS(m_label) }
//
//     class CountryList : public QXVerticalRecyclingScrollRect<CountryRow, Country> { TYPE(CountryList) };
//     DESCRIBE(CountryList, QXVerticalRecyclingList) {}
//
//     list->SetEntries(countries, true);
//
// docs/interface.md shows the scene that goes with it.
#pragma once
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/namespaces.h"

namespace Ostrel::UI {

// What an element is to the list; derive from QXRecyclingScrollRectElement below.
class QXRecyclingElement : public Component {
    TYPE(QXRecyclingElement)
public:
    virtual void OnScroll() {} // after each change of the scroll position
    RectPlacement* RectTransform() const { return Owner().GetRect(); }
};

template<class T> class QXRecyclingScrollRectElement : public QXRecyclingElement {
public:
    using DataType = T;
    virtual void Initialise(const T& entry) = 0; // shows it; called again whenever the element gets another entry
};

// The elements are a ring: the one at place (first object + i) shows the entry (first entry + i).
class QXRecyclingScrollRect : public Component {
    TYPE(QXRecyclingScrollRect)
public:
    CallbackList OnObjectsInitialised; // whenever elements were given entries

    void RefreshView();   // after the scroll view was moved by hand
    void ReloadAllData(); // every element shows its entry anew
    void Clear();         // destroys the elements
    void MarkDirty();     // fits their number to the view, two frames later
    const std::vector<Ref<QXRecyclingElement>>& Objects() const { return m_objects; }
    int IndexOfFirstEntry() const { return m_indexOfFirstEntry; }

    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override;

protected:
    // For the class that knows the entries. They are already in place when this is called.
    void EntriesChanged(bool resetScroll);
    virtual int DataCount() const = 0;
    virtual void ShowEntry(QXRecyclingElement& element, int entry) = 0;

    // For the class that knows the direction. Positions are distances from the start of the content.
    virtual float StartPadding() const = 0;
    virtual float EndPadding() const = 0;
    virtual float ContentSize() const = 0;
    virtual void SetContentSize(float size) = 0;
    virtual float ViewportSize() const = 0;
    virtual float ElementSize() const = 0;
    virtual float GetNormalizedPositionOnAxis(Vector2 normalizedPosition) const = 0; // 1 is the start
    virtual void SetChildPosition(QXRecyclingElement& child, float position) = 0;

    virtual QXRecyclingElement& Instantiate();
    virtual void Destroy(QXRecyclingElement& element);
    virtual void PositionChanged(Vector2 normalizedPosition);

    Asset<Template> m_listEntryTemplate; // one element; its rectangle gives the size
    Ref<ScrollView> m_scrollRect;        // the one on the own object when not set
    Ref<SceneObject> m_content;          // parent of the elements; the scroll view's content when not set
    Vector2 m_externalPadding;           // within the scroll view's content, before and after m_content
    float m_spacing = 0;

private:
    bool IsSetUp(); // logs once what is missing in the scene
    Routine SetupAtEndOfFrame();
    void SetupContent();
    bool LimitFirstEntry(int elements); // true when it has moved
    void AdjustSizeToFitContents();
    void AddObjects(int count, bool atEnd);
    void RemoveObjects(int count);
    void Bind(int place, int entry); // place: from the first of the ring
    int IndexOfFirstVisible(Vector2 normalizedPosition) const;

    bool m_regenerateOnSizeChanged = false;
    float m_allowance = 20; // distance beyond each edge of the view that stays filled
    int m_resizeOffset = 1; // places that the content is longer than its entries need

    std::vector<Ref<QXRecyclingElement>> m_objects;
    int m_indexOfFirstEntry = 0, m_indexOfFirstObject = 0;
    int m_maxObjectsRequired = 0; // 0 until the view was first measured
    bool m_isDirty = false, m_isBroken = false;
};

enum class HorizontalAlignment { Left, Center, Right };
ENUM(HorizontalAlignment, Left, Center, Right)

// From top to bottom. The element's template hangs on the top of its parent: anchors and pivot with y 1.
class QXVerticalRecyclingList : public QXRecyclingScrollRect {
    TYPE(QXVerticalRecyclingList)
protected:
    float StartPadding() const override { return m_internalPadding.top; }
    float EndPadding() const override { return m_internalPadding.bottom; }
    float ContentSize() const override { return m_content->GetRect()->Height(); }
    void SetContentSize(float size) override;
    float ViewportSize() const override { return m_scrollRect->Viewport().GetRect()->Height(); }
    float ElementSize() const override { return m_listEntryTemplate->Root().GetRect()->Height(); }
    float GetNormalizedPositionOnAxis(Vector2 normalizedPosition) const override { return normalizedPosition.y; }
    void SetChildPosition(QXRecyclingElement& child, float position) override;

private:
    Padding m_internalPadding; // within m_content
    HorizontalAlignment m_childAlignment = HorizontalAlignment::Center;
};

template<class Element, class Entry> class QXVerticalRecyclingScrollRect : public QXVerticalRecyclingList {
public:
    // With fewer entries than elements the view always goes back to the top.
    void SetEntries(std::vector<Entry> entryData, bool resetScroll)
    {
        m_data = std::move(entryData);
        EntriesChanged(resetScroll);
    }
    const std::vector<Entry>& Entries() const { return m_data; }

protected:
    int DataCount() const override { return int(m_data.size()); }
    void ShowEntry(QXRecyclingElement& element, int entry) override
    {
        static_cast<Element&>(element).Initialise(m_data[size_t(entry)]);
    }

private:
    std::vector<Entry> m_data;
};

} // namespace Ostrel::UI
