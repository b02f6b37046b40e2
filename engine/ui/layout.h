// Layouts place the children of their object, once a frame: widths first, then heights, so that wrapped texts know how
// wide they are. A child keeps its own size unless told otherwise; texts and inner layouts may have theirs follow what
// they hold (fitWidth, fitHeight). Children that are switched off take no room.
#pragma once
#include "engine/objects/component.h"

namespace engine {

enum class Alignment { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };
ENUM(Alignment, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight)
inline int Column(Alignment a) { return int(a) % 3; } // 0 left, 1 centre, 2 right
inline int Row(Alignment a) { return int(a) / 3; }    // 0 top, 1 centre, 2 bottom

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;
};
RECORD(Padding, left, right, top, bottom)

// What takes part in laying out. Axis 0 is the width, 1 the height.
class LayoutPart {
public:
    virtual void Measure(int axis) = 0; // the own size from what it holds; called from the inside out
    virtual void Arrange(int) {}        // places children; called from the outside in
    virtual uint64_t Print() const = 0; // of all that the two read, apart from rectangles

protected:
    ~LayoutPart() = default;
};

class LayoutGroup : public Component, public LayoutPart {
    TYPE(LayoutGroup)
public:
    Padding padding;
    Alignment alignment = Alignment::TopLeft; // of the children as a whole, and of each across a row or column
    bool fitWidth = false, fitHeight = false; // the own rectangle follows the children

    void Measure(int axis) override;
    uint64_t Print() const override;

protected:
    virtual float Preferred(int axis) = 0; // without the padding
    // The active children with a rectangle, valid until the next call.
    const std::vector<RectPlacement*>& Children() const;
    float Inner(int axis) const; // own length without the padding
    // From the left or upper edge of the inner room.
    void Place(RectPlacement& child, int axis, float start, float length) const;
};

// Rows and columns: one child after the other.
class LineLayout : public LayoutGroup {
    TYPE(LineLayout)
public:
    float spacing = 0;
    bool share = false;    // all children get an equal part of the length
    bool stretch = false;  // children fill the layout across
    Ref<SceneObject> grow; // the child that takes what room is left

    void Arrange(int axis) override;
    uint64_t Print() const override;

protected:
    virtual int Axis() const = 0;
    float Preferred(int axis) override;
};
class RowLayout : public LineLayout {
    TYPE(RowLayout)
protected:
    int Axis() const override { return 0; }
};
class ColumnLayout : public LineLayout {
    TYPE(ColumnLayout)
protected:
    int Axis() const override { return 1; }
};

// Cells of one size, row by row.
class GridLayout : public LayoutGroup {
    TYPE(GridLayout)
public:
    Vector2 cellSize{100, 100}, spacing;
    int columns = 0; // 0: as many as fit

    void Arrange(int axis) override;
    uint64_t Print() const override;

protected:
    float Preferred(int axis) override;

private:
    int Columns(int children) const;
};

// Lays out everything below at once, for those who need sizes within the call.
void LayoutNow(SceneObject& root);
void RunLayouts(const std::vector<LayoutPart*>& parts); // parents before children

} // namespace engine
