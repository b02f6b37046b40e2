/*
 * Runs the immediate-mode GUI: the calls a component makes in OnGui append nodes to a flat list,
 * one list (a pass) for each component, which is laid out once OnGui has returned. As a control's
 * place is not known while it is being called, presses and drags are judged by the lists of an
 * earlier run, matched by component and node index. The frame part sets the order: follow the
 * finger, run the passes, list the items, draw. The Gui functions at the end are thin fronts over
 * the one GuiState; those that add nodes throw outside a pass.
 */
#include "engine/gui/gui.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/gui/gui_state.h"
#include "engine/input/input.h"
#include "engine/objects/world.h"
#include "engine/ui/event_system.h"

namespace engine {

GuiState& GuiState::Get()
{
    static Session<std::unique_ptr<GuiState>> state([] { return std::make_unique<GuiState>(); });
    return **state;
}

// --- nodes ----------------------------------------------------------------------------------------------------------

GuiNode& GuiState::Add(GuiKind kind, const GuiContent& content, const GuiStyle& style, float width)
{
    if (!pass) throw std::logic_error("The functions of Gui work only within OnGui.");
    auto& nodes = pass->nodes;
    int index = int(nodes.size());
    // The parent is the innermost open container. The end is one past the node itself, which is
    // right for a leaf; End moves it behind the last descendant of a container, so that a subtree
    // is the range from its index up to its end.
    nodes.push_back({kind, open.empty() ? -1 : open.back(), index + 1, content, style});
    nodes.back().width = width;
    // Copied at the moment of the call: a later SetEnabled or change of Colouring touches only the
    // nodes that follow.
    nodes.back().enabled = enabled;
    nodes.back().colours = colours;
    // The reference holds until the next Add, which may move the nodes.
    return nodes.back();
}

void GuiState::Begin(GuiKind kind, const GuiContent& content, const GuiStyle& style, float width)
{
    Add(kind, content, style, width);
    // An index, not a pointer, since the list grows while the container is open.
    open.push_back(int(pass->nodes.size()) - 1);
}

void GuiState::End(GuiKind kind)
{
    // The first open entry is the root area that RunPasses put there, so at least two must be
    // open. Without that, a stray EndArea would match the root's kind and close it.
    if (!pass || open.size() < 2 || pass->nodes[open.back()].kind != kind)
        throw std::logic_error("Gui: an End... without its Begin..., or in the wrong order.");
    pass->nodes[open.back()].end = int(pass->nodes.size());
    open.pop_back();
}

// --- presses --------------------------------------------------------------------------------------------------------

static std::string WithoutFigures(std::string text)
{
    // "Ammo 12" and "Ammo 9" both become "Ammo ", so a button whose number changes under the
    // finger still counts as the same one.
    std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
    return text;
}

// None when the component had no pass in that run, as in its first frame.
const GuiPass* GuiState::PassBefore() const
{
    auto before = std::ranges::find(last, pass->component, &GuiPass::component);
    return before == last.end() ? nullptr : &*before;
}

// The same control one run earlier, for what only the layout can tell, such as its rect. Controls
// are matched by index, so the kind is compared too: when a component makes other calls than
// before, the index may now belong to something else.
const GuiNode* GuiState::Before(int node) const
{
    auto* before = PassBefore();
    bool isThere = before && node < int(before->nodes.size()) && before->nodes[node].kind == pass->nodes[node].kind;
    return isThere ? &before->nodes[node] : nullptr;
}

bool GuiState::IsHeld(int node) const { return held.node == node && held.component == pass->component; }

bool GuiState::WasPressed(int index)
{
    auto& node = pass->nodes[index];
    // Leaves before the request by text is looked at, so an enabled control further on with the
    // same text can still take it.
    if (!node.enabled) return false;
    bool byText = pressing && node.content.text == pressText;
    // The first control with the text uses the request up; a second one with the same text is not
    // pressed as well.
    if (byText) pressing = false;
    // A control that has taken another's place since the finger went down is not meant; one that counts stays itself.
    bool pressed = byText || (IsHeld(index) && held.released && WithoutFigures(node.content.text) == held.text);
    if (pressed) changed = true;
    return pressed;
}

// Finds what a finger takes hold of, and follows it until it lets go.
void GuiState::FollowFinger()
{
    // A release lives for one run of the passes, in which WasPressed can see it, and is dropped
    // here before the next. Otherwise one tap would press in every frame.
    if (held.released) held = {};
    held.delta = {};
    for (auto& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began && held.finger < 0) {
            // Controls first, then the list around them, then the window. A background covers what lies behind it.
            auto rank = [](const GuiNode& node) {
                switch (node.kind) {
                case GuiKind::Button:
                case GuiKind::Toggle:
                case GuiKind::Slider: return 4;
                case GuiKind::Scroll: return 3;
                case GuiKind::DragStrip: return 2;
                default: return node.style.background.a > 0 ? 1 : 0;
                }
            };
            int best = 0;
            // From the last pass to the first, ending at the first one that has anything under the
            // finger. A mere background is enough for that, so a button in an earlier pass is not
            // reached through it.
            for (size_t p = last.size(); p-- > 0 && !best;) {
                auto& pass = last[p];
                for (int i = int(pass.nodes.size()); i-- > 0;) {
                    auto& node = pass.nodes[i];
                    // Within a pass the rank decides before the order: a button (4) wins over the
                    // list around it (3). Among equals the later node wins, as the loop runs
                    // backwards and an equal rank does not replace. The clip test keeps out what
                    // is scrolled out of sight.
                    if (rank(node) <= best || !pass.ToPixels(node.rect).Contains(touch.position) ||
                        !pass.ToPixels(node.clip).Contains(touch.position))
                        continue;
                    best = rank(node);
                    held = {.component = pass.component,
                            .node = i,
                            .finger = touch.finger,
                            .position = touch.position,
                            .text = WithoutFigures(node.content.text)};
                }
            }
        } else if (touch.finger == held.finger) {
            held.position = touch.position;
            held.delta = touch.delta;
            held.moved += touch.delta.Length();
            for (auto& pass : last) {
                if (pass.component != held.component || held.node >= int(pass.nodes.size())) continue;
                auto* node = &pass.nodes[held.node];
                bool presses = node->kind == GuiKind::Button || node->kind == GuiKind::Toggle;
                // A finger that has gone far enough on a button or toggle means to scroll, so the
                // hold passes to the nearest list around it and can no longer end as a press. With
                // no list around, the control stays held however far the finger goes.
                if (presses && held.moved >= float(Pointers::DragThreshold()))
                    for (int i = node->parent; i >= 0; i = pass.nodes[i].parent)
                        if (pass.nodes[i].kind == GuiKind::Scroll) { // the list moves instead
                            held.node = i;
                            presses = false;
                            break;
                        }
                if (!touch.IsOver()) continue;
                // Only a touch that ends over the control presses it; letting go beside it does
                // nothing.
                held.released =
                    touch.phase == TouchPhase::Ended && presses && pass.ToPixels(node->rect).Contains(touch.position);
            }
            // Also reached when the held node is no longer in the list, so the hold cannot outlive
            // its finger.
            if (touch.IsOver() && !held.released) held = {};
        }
    }
}

// --- the frame ------------------------------------------------------------------------------------------------------

void GuiState::RunPasses()
{
    // What the previous run made becomes the list to compare with, and stays unchanged while the
    // components run.
    std::swap(last, passes);
    passes.clear();
    World::Get().ForEach(HookGui, "OnGui", [this](Component& component) {
        passes.emplace_back().component = &component;
        // Set anew for each component, because adding a pass may move the earlier ones.
        pass = &passes.back();
        open.clear();
        skin = GuiSkin();
        enabled = true;
        changed = false;
        colours = {};
        GuiStyle plain;
        plain.padding = {};
        Begin(GuiKind::Area, {}, plain, 0);
        struct Closer { // also after an exception, which ends only this component's pass
            GuiState& state;
            ~Closer()
            {
                // Containers left open, the root among them, are closed at the end of the list, so
                // the layout gets whole subtrees even after an exception. Clearing the pass
                // afterwards is what makes later calls throw.
                for (int node : state.open) state.pass->nodes[node].end = int(state.pass->nodes.size());
                state.open.clear();
                state.pass->LayOut();
                state.pass = nullptr;
            }
        } closer{*this};
        component.OnGui();
    });
    // A Press that no control took lapses here, so it cannot hit one that appears in some later
    // frame.
    pressing = false;
}

void GuiState::ListItems()
{
    items.clear();
    for (auto& done : passes)
        for (size_t i = 1; i < done.nodes.size(); ++i) {
            auto& node = done.nodes[i];
            if (node.kind == GuiKind::Space) continue;
            items.push_back({node.kind, node.content.text, done.ToPixels(node.rect), node.style.name, node.enabled,
                             node.on, done.component});
        }
}

// The finger comes first, since the controls ask about it during the passes; the items come after,
// since they need the finished layout.
static const FramePart s_part(Phase::Gui, "OnGui", [] {
    auto& state = GuiState::Get();
    state.FollowFinger();
    state.RunPasses();
    state.ListItems();
    state.Draw();
});

// --- the functions --------------------------------------------------------------------------------------------------

namespace Gui {
static GuiState& State() { return GuiState::Get(); }
static const GuiStyle& Or(const GuiStyle* style, const GuiStyle& other) { return style ? *style : other; }
static int Newest() { return int(State().pass->nodes.size()) - 1; }
static const GuiStyle& Bare()
{
    static const GuiStyle style = [] {
        GuiStyle s;
        s.padding = {};
        return s;
    }();
    return style;
}

GuiSkin& Skin() { return State().skin; }
void SetSkin(const Asset<GuiSkin>& skin) { State().skin = skin ? *skin : GuiSkin(); }
void SetSkin(const GuiSkin& skin) { State().skin = skin; }
Vector2 Scale() { return State().pass ? State().pass->scale : Vector2(1, 1); }
void SetScale(Vector2 scale)
{
    // Kept above zero because finger movements are divided by the scale.
    if (State().pass) State().pass->scale = {std::max(0.01f, scale.x), std::max(0.01f, scale.y)};
}
bool IsEnabled() { return State().enabled; }
void SetEnabled(bool enabled) { State().enabled = enabled; }
bool HasChanged() { return State().changed; }
void SetChanged(bool changed) { State().changed = changed; }
Colours& Colouring() { return State().colours; }

void Label(const GuiContent& content, const GuiStyle* style, float width)
{
    State().Add(GuiKind::Label, content, Or(style, Skin().label), width);
}
void Box(const GuiContent& content, const GuiStyle* style, float width)
{
    State().Add(GuiKind::Box, content, Or(style, Skin().box), width);
}
void TextArea(const std::string& text, const GuiStyle* style, float width)
{
    State().Add(GuiKind::TextArea, text, Or(style, Skin().textArea), width);
}
bool Button(const GuiContent& content, const GuiStyle* style, float width)
{
    State().Add(GuiKind::Button, content, Or(style, Skin().button), width);
    return State().WasPressed(Newest());
}
bool Toggle(bool on, const GuiContent& content, const GuiStyle* style, float width)
{
    State().Add(GuiKind::Toggle, content, Or(style, Skin().toggle), width);
    if (State().WasPressed(Newest())) on = !on;
    // Stored after the press, so the item list shows the new state in the same frame.
    return State().pass->nodes.back().on = on;
}
int Toolbar(int selected, const std::vector<std::string>& texts, const GuiStyle* style)
{
    int chosen = selected;
    bool before = HasChanged();
    BeginRow();
    // Toggle returns something else than it was given only when pressed. With 1 selected, a press
    // on 2 turns false into true and chooses 2; a press on 1 turns true into false and chooses 1
    // again.
    for (int i = 0; i < int(texts.size()); ++i)
        if (Toggle(i == selected, texts[i], &Or(style, Skin().button)) != (i == selected)) chosen = i;
    EndRow();
    // The toggle has marked a change even when the selected one was pressed again, so the mark is
    // set back to what it was unless the choice differs.
    SetChanged(before || chosen != selected);
    return chosen;
}
float Slider(float value, float minimum, float maximum, float width)
{
    auto& state = State();
    state.Add(GuiKind::Slider, {}, Skin().horizontalSlider, width);
    float given = value;
    auto* before = state.enabled && state.IsHeld(Newest()) ? state.Before(Newest()) : nullptr;
    if (before && before->rect.width > 0) {
        Rect place = state.PassBefore()->ToPixels(before->rect); // at the scale of then: the slider may set it
        // With the slider at 100, 200 pixels wide, and the finger at 150, the fraction is 0.25;
        // from 0 to 8 that gives 2. Beyond the ends it stays at the nearer limit.
        value = LerpUnclamped(minimum, maximum, Clamp01((state.held.position.x - place.x) / place.width));
    }
    if (value != given) state.changed = true;
    // The node keeps the fraction, not the value. An empty range gives 0 instead of a division by
    // zero. The returned value is not limited unless dragged: 12 in a range up to 8 stays 12.
    state.pass->nodes.back().value = maximum > minimum ? Clamp01((value - minimum) / (maximum - minimum)) : 0;
    return value;
}

void BeginRow(const GuiStyle* style, float width) { State().Begin(GuiKind::Row, {}, Or(style, Bare()), width); }
void EndRow() { State().End(GuiKind::Row); }
void BeginColumn(const GuiStyle* style, float width) { State().Begin(GuiKind::Column, {}, Or(style, Bare()), width); }
void EndColumn() { State().End(GuiKind::Column); }
void BeginArea(Rect place, const GuiStyle* style)
{
    State().Begin(GuiKind::Area, {}, Or(style, Bare()), 0);
    State().pass->nodes.back().rect = place;
}
void EndArea() { State().End(GuiKind::Area); }

Vector2 BeginScroll(Vector2 position, float height)
{
    auto& state = State();
    state.Begin(GuiKind::Scroll, {}, Bare(), 0);
    if (auto* before = state.Before(Newest())) {
        // Touches count y upwards, so a finger that moves up scrolls further down: 30 pixels at a
        // scale of 2 add 15. The limit comes from the earlier layout; without one the position is
        // taken as given.
        if (state.IsHeld(Newest())) position.y += state.held.delta.y / Scale().y;
        position.y = std::clamp(position.y, 0.f, before->value);
    }
    state.pass->nodes.back().height = height;
    state.pass->nodes.back().scroll = position;
    return position;
}
void EndScroll() { State().End(GuiKind::Scroll); }
void FlexibleSpace() { State().Add(GuiKind::Space, {}, Bare(), 0); }
// Never 0, because that is the width by which FlexibleSpace adds its node; Space(0) thus remains a
// fixed space.
void Space(float length) { State().Add(GuiKind::Space, {}, Bare(), std::max(0.01f, length)); }

void BeginWindow(int, Rect place, const GuiContent& title, const GuiStyle* style)
{
    auto& state = State();
    state.Begin(GuiKind::Window, title, Or(style, Skin().window), 0);
    auto& node = state.pass->nodes.back();
    node.rect = place;
    if (node.style.fixedWidth > 0) node.rect.width = node.style.fixedWidth;
    if (node.style.fixedHeight > 0) node.rect.height = node.style.fixedHeight;
    // Cleared so that only a DragWindow between here and EndWindow moves this window.
    state.windowMove = {};
}
Rect EndWindow()
{
    auto& state = State();
    // Read before End, which takes the window off the open list. The node keeps the place it was
    // given; the moved one shows once the caller hands it to the next BeginWindow.
    Rect place = state.pass->nodes[state.open.back()].rect;
    state.End(GuiKind::Window);
    Vector2 move = std::exchange(state.windowMove, {});
    return {place.x + move.x, place.y + move.y, place.width, place.height};
}
void DragWindow(Rect strip)
{
    auto& state = State();
    auto& node = state.Add(GuiKind::DragStrip, {}, Bare(), strip.width);
    node.height = strip.height;
    node.scroll = {strip.x, strip.y};
    // The strip counts y downwards and touches upwards, hence the minus: at a scale of 2, a finger
    // going 10 right and 6 down moves the window by (5, 3).
    if (state.IsHeld(Newest())) state.windowMove = {state.held.delta.x / Scale().x, -state.held.delta.y / Scale().y};
}

const std::vector<GuiItem>& Items() { return State().items; }
// Only notes the request; the control answers when its component next runs OnGui. There is room
// for one, so a second Press before that replaces the first.
bool Press(std::string_view text)
{
    for (auto& item : Items())
        if (item.text == text && item.enabled && (item.kind == GuiKind::Button || item.kind == GuiKind::Toggle)) {
            State().pressText = text;
            State().pressing = true;
            return true;
        }
    return false;
}
} // namespace Gui

} // namespace engine
