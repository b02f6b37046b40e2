#include "engine/ui/canvas.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "engine/objects/world.h"
#include "engine/render/frame_picture.h"
#include "engine/ui/canvas_tree.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"

namespace engine {

DESCRIBE(Canvas, Component) { MEMBERS(camera, order, distance) }
DESCRIBE(CanvasScaler, Component) { MEMBERS(referenceResolution, mode, match) }
DESCRIBE(CanvasGroup, Component) { MEMBERS(alpha, interactable) }
DESCRIBE(RayCaster, Component) {}

// --- the canvases that are on ---------------------------------------------------------------------------------------

struct CanvasList {
    std::vector<std::unique_ptr<CanvasTree>> trees;   // of every enabled canvas
    std::vector<CanvasTree*> roots;                   // those with no canvas above them, in the order of drawing
    std::vector<std::unique_ptr<CanvasTree>> leaving; // switched off in this frame: the painter may still look at them
    uint64_t number = 0;
    uint32_t version = ~0u;

    static bool IsRoot(const Canvas& canvas)
    {
        auto above = canvas.Owner().Parent();
        return !above || !above->GetAbove<Canvas>();
    }
    static bool Earlier(const CanvasTree* a, const CanvasTree* b)
    {
        auto key = [](const Canvas& canvas) {
            float depth = canvas.camera ? canvas.camera->depth : std::numeric_limits<float>::infinity();
            return std::tuple(depth, canvas.order, canvas.m_number);
        };
        return key(a->Root()) < key(b->Root());
    }
    void Settle()
    {
        if (version != World::Get().canvasVersion) {
            version = World::Get().canvasVersion;
            roots.clear();
            for (auto& tree : trees)
                if (IsRoot(tree->Root())) roots.push_back(tree.get());
        }
        if (!std::is_sorted(roots.begin(), roots.end(), Earlier)) std::sort(roots.begin(), roots.end(), Earlier);
    }
};
static Session<CanvasList> s_canvases;

const std::vector<CanvasTree*>& CanvasTree::All()
{
    s_canvases->Settle();
    return s_canvases->roots;
}

void Canvas::OnCreate()
{
    m_number = ++s_canvases->number;
    Fit();
}
void Canvas::OnEnable()
{
    s_canvases->trees.push_back(std::make_unique<CanvasTree>(*this));
    s_canvases->version = ~0u;
}
void Canvas::OnDisable()
{
    auto& trees = s_canvases->trees;
    auto own = std::find_if(trees.begin(), trees.end(), [this](auto& tree) { return &tree->Root() == this; });
    if (own == trees.end()) return;
    s_canvases->leaving.push_back(std::move(*own));
    trees.erase(own);
    s_canvases->version = ~0u;
}

// --- size and place -------------------------------------------------------------------------------------------------

float CanvasScaler::PixelsPerUnit(Vector2 screen) const
{
    float across = screen.x / std::max(1.f, referenceResolution.x),
          up = screen.y / std::max(1.f, referenceResolution.y);
    switch (mode) {
    case Mode::MatchWidthOrHeight: return std::exp2(Lerp(std::log2(across), std::log2(up), match));
    case Mode::Expand: return std::min(across, up);
    case Mode::Shrink: return std::max(across, up);
    }
    return 1;
}

void Canvas::Fit()
{
    if (!CanvasList::IsRoot(*this)) return; // an inner one is a rectangle like others
    Vector2 screen{float(Device().screenWidth), float(Device().screenHeight)};
    auto scaler = Get<CanvasScaler>();
    m_scale = scaler ? std::max(1e-3f, scaler->PixelsPerUnit(screen)) : 1;
    auto& object = Owner();
    auto& rect = object.MakeRect();
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSize(screen / m_scale);

    Vector3 position(screen.x / 2, screen.y / 2, 0);
    Quaternion rotation;
    float size = m_scale;
    if (camera) {
        rotation = camera->Owner().Rotation();
        position = camera->Owner().Position() + rotation * Vector3(0, 0, distance);
        size = camera->ViewHeight(distance) / screen.y * m_scale;
    }
    if (object.Position() != position || object.Rotation() != rotation)
        object.SetPositionAndRotation(position, rotation);
    if (object.LocalScale() != Vector3(size, size, size)) object.SetLocalScale({size, size, size});
}

Vector2 Canvas::ToPixels(Vector3 world) const
{
    auto& object = Owner();
    Vector3 own = object.Rotation().Inverse() * (world - object.Position());
    float pixels = m_scale / object.LocalScale().x;
    return Vector2(own.x, own.y) * pixels + Vector2(Device().screenWidth / 2.f, Device().screenHeight / 2.f);
}

Vector3 Canvas::ToWorld(Vector2 pixel) const
{
    auto& object = Owner();
    Vector2 own =
        (pixel - Vector2(Device().screenWidth / 2.f, Device().screenHeight / 2.f)) * (object.LocalScale().x / m_scale);
    return object.Position() + object.Rotation() * Vector3(own.x, own.y, 0);
}

// --- the flat tree --------------------------------------------------------------------------------------------------

std::optional<Vector2> CanvasNode::FromPixels(Vector2 pixel) const
{
    float x = pixel.x - map[0][3], y = pixel.y - map[1][3];
    float determinant = map[0][0] * map[1][1] - map[0][1] * map[1][0];
    if (std::abs(determinant) < 1e-12f) return std::nullopt;
    return Vector2((x * map[1][1] - y * map[0][1]) / determinant, (y * map[0][0] - x * map[1][0]) / determinant);
}

void CanvasTree::CollectIfChanged()
{
    if (m_collected == World::Get().canvasVersion) return;
    m_collected = World::Get().canvasVersion;
    m_stale = true;
    m_nodes.clear();
    m_layouts.clear();
    m_viewports.clear();
    auto above = m_canvas->GetAbove<RayCaster>();
    Collect(m_canvas->Owner(), -1, true, above && above->IsActiveAndEnabled());
}

void CanvasTree::Collect(SceneObject& object, int parent, bool shown, bool casts)
{
    if (!object.IsActive()) return;
    int own = int(m_nodes.size());
    m_nodes.push_back({&object, nullptr, nullptr, nullptr, parent, shown, casts, false});
    for (auto& part : object.Components()) {
        Component& component = *part;
        auto& type = component.GetType();
        if (type.Is(Canvas::StaticType())) {
            if (!component.IsActiveAndEnabled()) shown = false;
        } else if (type.Is(RayCaster::StaticType()))
            casts = component.IsActiveAndEnabled();
        if (!component.IsActiveAndEnabled()) continue;
        if (type.Is(Graphic::StaticType())) {
            auto* graphic = static_cast<Graphic*>(&component);
            if (!m_nodes[own].graphic)
                m_nodes[own].graphic = graphic;
            else
                m_nodes.push_back({&object, graphic, nullptr, nullptr, own, shown, casts, false});
            if (type.Is(Text::StaticType())) m_layouts.push_back(static_cast<Text*>(graphic));
        } else if (type.Is(CanvasGroup::StaticType()))
            m_nodes[own].group = static_cast<CanvasGroup*>(&component);
        else if (type.Is(Widget::StaticType()))
            m_nodes[own].widget = static_cast<Widget*>(&component);
        else if (type.Is(LayoutGroup::StaticType()))
            m_layouts.push_back(static_cast<LayoutGroup*>(&component));
        else if (type.Is(ScrollView::StaticType()))
            m_viewports.push_back(&static_cast<ScrollView&>(component).Viewport());
    }
    for (size_t i = own; i < m_nodes.size(); ++i) {
        m_nodes[i].shown = shown;
        m_nodes[i].casts = casts;
    }
    m_nodes[own].clips = std::find(m_viewports.begin(), m_viewports.end(), &object) != m_viewports.end();
    for (auto& child : object.Children()) Collect(*child, own, shown, casts);
}

const std::vector<CanvasNode>& CanvasTree::Nodes()
{
    CollectIfChanged();
    return m_nodes;
}

void CanvasTree::Layout()
{
    m_canvas->Fit();
    CollectIfChanged();
    // Once a run has moved nothing, the layouts rest until something they look at changes.
    Fingerprint print;
    for (auto* part : m_layouts) print.Add(part->Print());
    auto& rects = World::Get().rectVersion;
    print.Add(m_collected).Add(rects);
    if (print.Value() == m_settled) return;
    uint32_t before = rects;
    RunLayouts(m_layouts);
    m_settled = rects == before ? print.Value() : 0;
}

static Rect Common(Rect a, Rect b)
{
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.XMax(), b.XMax()) - x), std::max(0.f, std::min(a.YMax(), b.YMax()) - y)};
}

// Carries places, fading and clips down the tree.
void CanvasTree::Update()
{
    auto& root = m_canvas->Owner();
    float pixels = m_canvas->m_scale / root.LocalScale().x;
    Vector3 right = root.Right() * pixels, up = root.Up() * pixels, origin = root.Position();
    Vector2 centre(Device().screenWidth / 2.f, Device().screenHeight / 2.f);
    Rect screen{0, 0, centre.x * 2, centre.y * 2};
    // A screen of another size may leave every object where it is, and move all that is seen of them.
    bool moved = std::exchange(m_pixels, pixels) != pixels || std::exchange(m_centre, centre) != centre;
    for (auto& node : m_nodes) {
        auto* parent = node.parent < 0 ? nullptr : &m_nodes[node.parent];
        if (node.widget) node.widget->TintTarget();
        uint32_t version = node.object->PlacementVersion();
        if (moved || version != node.version) {
            node.version = version;
            auto place = [&](float& at, float now) { m_stale |= std::exchange(at, now) != now; };
            auto& m = node.object->LocalToWorld().m;
            for (int column = 0; column < 4; ++column) {
                Vector3 axis(m[0][column], m[1][column], m[2][column]);
                if (column == 3) axis = axis - origin;
                place(node.map[0][column], Dot(right, axis) + (column == 3 ? centre.x : 0));
                place(node.map[1][column], Dot(up, axis) + (column == 3 ? centre.y : 0));
            }
        }
        float alpha = (parent ? parent->alpha : 1) * (node.group ? Clamp01(node.group->alpha) : 1);
        Rect clip = parent ? parent->clip : screen;
        if (node.clips) {
            auto* rect = node.object->GetRect();
            Rect own = rect ? rect->GetRect() : Rect();
            Vector2 a = node.ToPixels({own.x, own.y, 0}), b = node.ToPixels({own.XMax(), own.YMax(), 0});
            clip = Common(clip, {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)});
        }
        Colour tint = node.graphic ? node.graphic->tint : Colour();
        if (alpha != node.alpha || clip != node.clip || tint != node.tint) {
            node.alpha = alpha;
            node.clip = clip;
            node.tint = tint;
            m_stale = true;
        }
    }
}

void CanvasTree::Rebuild()
{
    CollectIfChanged();
    Update();
    for (auto& node : m_nodes)
        if (node.graphic && node.shown && node.alpha > 0)
            Guard("the mesh of a graphic", [&] { m_stale |= node.graphic->RebuildIfChanged(m_canvas->m_scale); });
}

static bool IsWithin(const CanvasNode& node, Rect bounds)
{
    Vector2 min(1e30f, 1e30f), max = -min;
    for (Vector2 corner : {Vector2(bounds.x, bounds.y),
                           {bounds.XMax(), bounds.y},
                           {bounds.x, bounds.YMax()},
                           {bounds.XMax(), bounds.YMax()}}) {
        Vector2 p = node.ToPixels({corner.x, corner.y, 0});
        min = {std::min(min.x, p.x), std::min(min.y, p.y)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y)};
    }
    return max.x > node.clip.x && max.y > node.clip.y && min.x < node.clip.XMax() && min.y < node.clip.YMax();
}

static void Tint(std::span<CanvasVertex> vertices, Colour tint)
{
    auto share = [](float f) { return int(std::clamp(f, 0.f, 100.f) * 256 + 0.5f); }; // may also brighten
    int r = share(tint.r), g = share(tint.g), b = share(tint.b), a = share(tint.a);
    auto times = [](int byte, int share) { return uint8_t(std::min((byte * share + 128) >> 8, 255)); };
    for (auto& vertex : vertices) {
        auto& c = vertex.colour;
        c = {times(c.r, r), times(c.g, g), times(c.b, b), times(c.a, a)};
    }
}

const CanvasOutput& CanvasTree::Output()
{
    if (m_collected != World::Get().canvasVersion) Rebuild(); // something may have been destroyed since the frame
    if (std::exchange(m_stale, false)) Draw();
    return m_output;
}

uint64_t CanvasTree::NextVersion()
{
    static uint64_t s_last = 0; // no Session: the painter may outlive the engine
    return ++s_last;
}

void CanvasTree::Draw()
{
    auto& out = m_output;
    out.version = NextVersion();
    out.vertices.clear();
    size_t batches = 0;
    for (auto& node : m_nodes) {
        if (!node.graphic || !node.shown || node.alpha <= 0 || node.clip.width <= 0 || node.clip.height <= 0) continue;
        auto& mesh = node.graphic->Mesh();
        if (mesh.empty() || !IsWithin(node, node.graphic->Bounds())) continue;
        auto& picture = node.graphic->Texture();
        auto& material = node.graphic->material;
        auto* batch = batches ? &out.batches[batches - 1] : nullptr;
        if (!batch || batch->picture != picture || batch->material != material || batch->clip != node.clip) {
            if (out.batches.size() == batches) out.batches.emplace_back();
            batch = &out.batches[batches++];
            *batch = {picture, material, node.clip, uint32_t(out.vertices.size()), 0};
        }
        Colour tint = node.tint;
        tint.a *= node.alpha;
        size_t first = out.vertices.size();
        out.vertices.resize(first + mesh.size());
        auto* to = &out.vertices[first];
        for (auto& v : mesh) *to++ = {node.ToPixels(v.position), v.uv, v.uv1, v.colour};
        if (tint != Colour()) Tint({&out.vertices[first], mesh.size()}, tint);
        batch->count += uint32_t(mesh.size());
    }
    out.batches.resize(batches);
}

const CanvasNode* CanvasTree::Hit(Vector2 pixel)
{
    if (m_canvas->camera && !m_canvas->camera->IsActiveAndEnabled()) return nullptr;
    CollectIfChanged();
    Update();
    for (size_t i = m_nodes.size(); i-- > 0;) {
        auto& node = m_nodes[i];
        if (!node.graphic || !node.shown || !node.casts || !node.graphic->rayTarget || !node.clip.Contains(pixel))
            continue;
        if (auto point = node.FromPixels(pixel); point && node.graphic->IsHit(*point)) return &node;
    }
    return nullptr;
}

// --- the frame ------------------------------------------------------------------------------------------------------

namespace {
const FramePart s_canvasParts[] = {
    {Phase::Layout, "canvas layout",
     [] {
         s_canvases->leaving.clear();
         for (auto* tree : CanvasTree::All()) tree->Layout();
         World::Get().TellRectChanges();
     }},
    {Phase::Rebuild, "canvas meshes",
     [] {
         for (auto* tree : CanvasTree::All()) tree->Rebuild();
     }},
    {Phase::Gui, "canvas output", // below the GUI
     [] {
         if (!Drawing::HasPainter()) return;
         for (auto* tree : CanvasTree::All())
             if (auto& output = tree->Output(); !output.batches.empty())
                 Drawing::AddCanvas(output, tree->Root().camera.Get());
     },
     -1},
};
} // namespace

} // namespace engine
