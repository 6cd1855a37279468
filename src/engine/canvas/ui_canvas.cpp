// A canvas keeps a list of what it shows, in drawing order, and the vertices that came of it. The list is
// made again when the interface's structure may have changed; the vertices when something moved, faded or was
// painted anew. A screen at rest costs one comparison an element and one look at the vertices on the card.

#include "engine/canvas/ui_canvas.h"

#include <typeinfo>

#include "engine/canvas/graphic.h"
#include "engine/canvas/ui_group.h"
#include "engine/graphics/material.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/pixel_area.h"
#include "engine/platform/window.h"

namespace {

constexpr int None = -1;

// A fading or touch-blocking group with its inherited values worked out. `above` is an index into
// the same list and points to an earlier entry, so one pass from front to back settles nested
// groups.
struct Group {
    const UiGroup* group;
    int above;
    float alpha = 1;
    bool catches = true;

    void follow(const std::vector<Group>& all) {
        const bool works = group->enabled();
        // A disabled group passes on what it inherits: 0.5 inside 0.5 gives 0.25, but 0.5 when the
        // inner one is off.
        alpha = (above == None ? 1 : all[std::size_t(above)].alpha) * (works ? group->alpha() : 1);
        catches = (above == None || all[std::size_t(above)].catches) && (!works || group->catchesTouches());
    }
};

struct Clip {
    const UiRect* rect;
    int above;
    Rect pixels;

    void follow(const std::vector<Clip>& all) {
        pixels = rect->screenRect();
        if (above != None) pixels = shared(pixels, all[std::size_t(above)].pixels);
    }
};

// One drawing of a graphic. A graphic that masks stands in the list up to three times: to raise
// the stencil, to show itself and, after its children, to lower the stencil again.
struct Item {
    Graphic* graphic;
    int above;  // the nearest graphic above it
    int group, clip;
    GpuState::Stencil stencil;
    std::uint8_t level;

    // How it was when its vertices were made.
    struct Seen {
        const Material* material = nullptr;
        std::uint32_t place = 0, painted = 0;
        // Not looked at yet; it differs from the 0 of a hidden item, so the first follow() reports
        // a change even for that.
        float alpha = -1;
        Vector2 shift;  // in pixels

        bool operator==(const Seen&) const = default;
    } seen;
};

// How far up from its lower edge an area fills the window.
float filledBy(Rect pixels) {
    constexpr float Slack = 0.45f;  // a pixel is drawn when its middle is inside
    const Vector2 window{float(Window::size().x), float(Window::size().y)}, end = pixels.max();
    // An area has to reach the left, right and lower edges to count, so a single height can
    // describe it.
    if (pixels.x >= Slack || pixels.y >= Slack || end.x <= window.x - Slack) return 0;
    // A row covered in part is left out: a top at 700.6 counts as 700.
    return end.y > window.y - Slack ? window.y : std::floor(end.y);
}

bool holdsWindow(Rect pixels) { return filledBy(pixels) >= float(Window::size().y); }

// Where nothing shows through a quad; may be empty.
Rect hiddenBy(std::span<const PaintVertex> quad, const GpuTexture* picture) {
    const PaintVertex &low = quad[0], &high = quad[2];
    // Corners run from bottom left over top left and top right to bottom right, so this asks for a
    // vertical left and a level lower edge.
    const bool isUpright = low.position.x == quad[1].position.x && low.position.y == quad[3].position.y;
    const bool isPlain = low.blur == 0 && low.ring == 0 && low.turn >= 1 && low.cut == Vector2{};
    if (!isUpright || !isPlain || low.color.a < 255 || high.color.a < 255) return {};
    Vector2 corner = low.position, size = high.position - low.position;
    if (low.kind == float(PaintVertex::Box)) {
        const Vector2 scale = size / (high.inside - low.inside);
        // On the diagonal, a rounded corner stays about 0.29 of its radius away from both sides,
        // so a rectangle drawn in by 0.3 of it lies within the shape.
        const Vector2 half = low.half - Vector2{low.radius, low.radius} * 0.3f;
        corner += (-half - low.inside) * scale;
        size = half * scale * 2;
    } else if (low.kind != float(PaintVertex::Picture) || !picture->isOpaque()) {
        return {};
    }
    return {corner.x, corner.y, size.x, size.y};
}

template <class T>
const T* exactly(const Behaviour& behaviour) {
    // Behaviours of classes derived from T don't count; comparing types is also cheaper than a
    // cast for each behaviour in the tree.
    return typeid(behaviour) == typeid(T) ? static_cast<const T*>(&behaviour) : nullptr;
}

}  // namespace

// The element list and vertices of one canvas. prepare() runs list(), which walks the tree when
// UiRect::version() has moved on, then follow(), which brings groups, clips and items up to date
// and compares them, and build() if something differs. Touches use the same list through refresh()
// and need no vertices. The lists refer to each other by index, so they are cleared and refilled
// together.
class CanvasSheet {
public:
    // Brings the vertices up to date; false: they were.
    bool prepare(const SceneObject& root) {
        list(root);
        if (!follow()) return false;
        build();
        isSent_ = false;
        return true;
    }

    // How far up from the window's lower edge nothing shows through.
    float hidden() const { return hidden_; }
    bool hidesAll() const { return hidden_ >= float(Window::size().y); }

    void draw() {
        if (!std::exchange(isSent_, true)) painter_.fill(vertices_);
        if (!runs_.empty()) painter_.draw(runs_);
    }

    void draw(const SceneObject& root, const Matrix4& toPicture) {
        // Set before prepare(), because build() would otherwise drop quads by comparing scene
        // units with the window's pixels.
        isInPixels_ = false;
        if (prepare(root)) painter_.fill(vertices_);
        if (!runs_.empty()) painter_.draw(runs_, toPicture);
    }

    SceneObject* hit(const SceneObject& root, Vector2 pixel) {
        refresh(root);
        // What is drawn last lies on top, so the search goes backwards. Alpha isn't asked: an
        // invisible graphic that catches touches is hit as well.
        for (std::size_t i = items_.size(); i-- > 0;) {
            const Item& item = items_[i];
            if (!catches(item)) continue;
            if (item.clip != None && !clips_[std::size_t(item.clip)].pixels.contains(pixel)) continue;
            if (item.graphic->rect().contains(pixel)) return &item.graphic->object();
        }
        return nullptr;
    }

    void addTouchables(const SceneObject& root, std::vector<UiCanvas::Touchable>& all) {
        refresh(root);
        for (std::size_t i = items_.size(); i-- > 0;) {
            const Item& item = items_[i];
            if (!catches(item)) continue;
            UiCanvas::Touchable& touchable = all.emplace_back();
            touchable.object = &item.graphic->object();
            touchable.pixels = item.graphic->rect().screenArea();
            if (item.clip != None) touchable.clip = clips_[std::size_t(item.clip)].pixels;
            touchable.isShown = item.group == None || groups_[std::size_t(item.group)].alpha > 0;
        }
    }

private:
    // What a branch of the tree inherits. list() takes it by value, so what an object enters
    // reaches its children and not its siblings.
    struct Place {
        int above = None, group = None, clip = None;
        std::uint8_t level = 0;
    };

    void refresh(const SceneObject& root) {
        list(root);
        for (Group& group : groups_) group.follow(groups_);
        for (Clip& clip : clips_) clip.follow(clips_);
    }

    bool catches(const Item& item) const {
        return item.graphic->isRunning() && item.graphic->catchesTouches() &&
               (item.group == None || groups_[std::size_t(item.group)].catches);
    }

    void list(const SceneObject& root) {
        if (listed_ == UiRect::version()) return;
        listed_ = UiRect::version();
        groups_.clear();
        clips_.clear();
        std::swap(items_, before_);
        items_.clear();
        Place place;
        // A nested canvas is listed by its own sheet, yet the groups over it still fade it and
        // block its touches.
        groupsAbove(root.parent(), place);
        list(root, place, true);
        // A layout or a move often changes nothing here; then the vertices may stay.
        const auto isSame = [](const Item& a, const Item& b) {
            // `group` and `above` are left out, because what they bring about, alpha and shift, is
            // compared in follow().
            return a.graphic == b.graphic && a.clip == b.clip && a.stencil == b.stencil && a.level == b.level;
        };
        if (items_.size() == before_.size() &&
            std::equal(items_.begin(), items_.end(), before_.begin(), isSame)) {
            for (std::size_t i = 0; i < items_.size(); ++i) items_[i].seen = before_[i].seen;
        } else {
            isStale_ = true;
        }
    }

    void groupsAbove(const SceneObject* object, Place& place) {
        if (!object) return;
        groupsAbove(object->parent(), place);
        for (const Behaviour* behaviour : object->behaviours()) enterGroup(*behaviour, place);
    }

    void enterGroup(const Behaviour& behaviour, Place& place) {
        if (const auto* group = exactly<UiGroup>(behaviour)) {
            groups_.push_back({group, place.group});
            place.group = int(groups_.size()) - 1;
        }
    }

    void list(const SceneObject& object, Place place, bool isRoot = false) {
        if (!object.activeInHierarchy()) return;
        Graphic* graphic = nullptr;
        const MaskArea* mask = nullptr;
        const ClipArea* clip = nullptr;
        for (Behaviour* behaviour : object.behaviours()) {
            if (behaviour->isDestroyed()) continue;
            if (!isRoot && exactly<UiCanvas>(*behaviour) && behaviour->enabled()) return;  // draws itself
            // Groups go in even when disabled, as follow() asks that anew each time; a disabled
            // mask or clip is passed over.
            enterGroup(*behaviour, place);
            if (const auto* found = exactly<MaskArea>(*behaviour); found && found->enabled()) mask = found;
            if (const auto* found = exactly<ClipArea>(*behaviour); found && found->enabled()) clip = found;
            if (!graphic && object.rect()) graphic = dynamic_cast<Graphic*>(behaviour);
        }
        const auto add = [&](GpuState::Stencil stencil, std::uint8_t level) {
            items_.push_back({graphic, place.above, place.group, place.clip, stencil, level});
        };
        // On level 0 the mask raises at 0, what it shows is drawn inside at 1, and it lowers at 1
        // after its children, which leaves the stencil as it was for the next sibling.
        if (graphic && mask) add(GpuState::Raise, place.level);
        // Taken before `above` and `clip` change: the lowering item has to cover the same pixels
        // as the raising one, with the same shift and clip.
        const Place outer = place;
        if (graphic && mask) ++place.level;
        if (graphic && (!mask || mask->showsItself)) {
            add(place.level ? GpuState::Inside : GpuState::Off, place.level);
            place.above = int(items_.size()) - 1;
        }
        // Entered after the object's own graphic was added, so the area cuts its children and not
        // itself.
        if (clip && object.rect()) {
            clips_.push_back({object.rect(), place.clip, {}});
            place.clip = int(clips_.size()) - 1;
        }
        for (const SceneObject* child : object.children()) list(*child, place);
        if (graphic && mask) {
            place = outer;
            add(GpuState::Lower, std::uint8_t(place.level + 1));
        }
    }

    // Looks whether anything is other than when the vertices were made.
    bool follow() {
        bool changed = std::exchange(isStale_, false);
        for (Group& group : groups_) group.follow(groups_);
        for (Clip& clip : clips_) {
            const Rect before = clip.pixels;
            clip.follow(clips_);
            changed |= clip.pixels != before;
        }
        for (Item& item : items_) {
            Graphic& graphic = *item.graphic;
            Item::Seen now;
            now.alpha = item.group == None ? 1 : groups_[std::size_t(item.group)].alpha;
            if (!graphic.isRunning()) now.alpha = 0;
            // The rest stays at its defaults for a hidden item, so moving or repainting it costs
            // no new vertices.
            if (now.alpha > 0) {
                now.material = graphic.shownMaterial();
                now.painted = graphic.painted();
                const Matrix4& matrix = graphic.object().matrix();
                now.place = graphic.object().placeVersion();
                // The graphic above stands earlier in the list, so its shift is already the new
                // one, and shifts add up down the tree.
                if (item.above != None) now.shift = items_[std::size_t(item.above)].seen.shift;
                if (const Vector2 own = graphic.shift(); own != Vector2{})
                    now.shift += matrix.direction(own).xy();
            }
            changed |= now != item.seen;
            item.seen = now;
        }
        return changed;
    }

    void build() {
        vertices_.clear();
        runs_.clear();
        hidden_ = 0;
        for (const Item& item : items_) {
            if (item.seen.alpha <= 0) continue;
            const Clip* clip = item.clip == None ? nullptr : &clips_[std::size_t(item.clip)];
            // An item wholly outside its area is skipped, so the rows of a list beyond its window
            // cost no vertices.
            if (clip && !overlap(clip->pixels, item.graphic->rect().screenRect())) continue;
            place(item, clip);
        }
    }

    void place(const Item& item, const Clip* clip) {
        const Painting& painting = item.graphic->painting();
        const Matrix4& matrix = item.graphic->object().matrix();
        const float* m = matrix.data;
        const Vector2 start{m[12] + item.seen.shift.x, m[13] + item.seen.shift.y};
        for (const PaintVertex& from : painting.vertices()) {
            PaintVertex& vertex = vertices_.emplace_back(from);
            vertex.position = {m[0] * from.position.x + m[4] * from.position.y + start.x,
                               m[1] * from.position.x + m[5] * from.position.y + start.y};
            if (item.seen.alpha < 1) {
                vertex.color.a = std::uint8_t(float(vertex.color.a) * item.seen.alpha + 0.5f);
                vertex.edge.a = std::uint8_t(float(vertex.edge.a) * item.seen.alpha + 0.5f);
            }
        }
        // A mask, a material or a clip smaller than the window may leave holes, so such an item
        // isn't taken as hiding what lies below. This comes before addRun(), as it may clear the
        // runs, and those of this painting must stay.
        if (isInPixels_ && item.stencil == GpuState::Off && !item.seen.material &&
            (!clip || holdsWindow(clip->pixels)))
            dropWhatIsHiddenBy(painting);
        GpuState state;
        state.stencil = item.stencil;
        state.level = item.level;
        const Material* material = item.seen.material;
        static const MaterialKey comparison = "_StencilComp";
        constexpr float NotEqual = 6;
        if (material && state.stencil == GpuState::Inside && material->number(comparison) == NotEqual)
            state.stencil = GpuState::Outside;
        for (const Painting::Part& part : painting.parts())
            addRun({part, state, clip ? std::optional(clip->pixels) : std::nullopt, material});
    }

    // The painting's vertices are the last ones.
    void dropWhatIsHiddenBy(const Painting& painting) {
        const auto first = vertices_.end() - std::ptrdiff_t(painting.vertices().size());
        auto quad = first;
        for (const Painting::Part& part : painting.parts()) {
            for (std::size_t i = 0; i < part.quads; ++i, quad += 4) {
                const Rect hidden = hiddenBy({quad, 4}, part.picture);
                hidden_ = std::max(hidden_, filledBy(hidden));
                if (!holdsWindow(hidden)) continue;
                // All that came before this painting lies under a quad that fills the window.
                // Vertices and runs have to go together to keep matching each other.
                vertices_.erase(vertices_.begin(), first);
                runs_.clear();
                return;
            }
        }
    }

    void addRun(const Painter::Run& run) {
        if (!runs_.empty()) {
            Painter::Run& last = runs_.back();
            // Neighbours that share all state become one run. join() stands last, since it doesn't
            // just look but takes the part in.
            const bool fits = last.clip == run.clip && last.material == run.material &&
                              last.state.stencil == run.state.stencil &&
                              last.state.level == run.state.level && last.part.join(run.part);
            if (fits) return;
        }
        runs_.push_back(run);
    }

    std::uint32_t listed_ = 0;
    bool isStale_ = true, isSent_ = false;
    float hidden_ = 0;
    bool isInPixels_ = true;  // of the window, rather than in the scene
    std::vector<Group> groups_;
    std::vector<Clip> clips_;
    std::vector<Item> items_, before_;
    std::vector<PaintVertex> vertices_;
    std::vector<Painter::Run> runs_;
    Painter painter_;
};

// --- all canvases ---

static std::vector<UiCanvas*>& everyCanvas() {
    // Never destroyed, so that canvases that go at the end of the program still find it.
    static auto& all = *new std::vector<UiCanvas*>;
    return all;
}

UiCanvas::UiCanvas() : sheet_(std::make_unique<CanvasSheet>()) { everyCanvas().push_back(this); }
UiCanvas::~UiCanvas() {
    std::erase(everyCanvas(), this);
    UiRect::touch();  // the order of canvases is kept until something changes
}

void UiCanvas::whenCreated() {
    if (!object().rect()) object().add<UiRect>();
}

void UiCanvas::fit() {
    if (!isRunning() || isNested()) return;
    const Vector2 screen{float(Window::size().x), float(Window::size().y)};
    const Vector2 scale = screen / reference_;
    // With a reference of 1000 x 2000 in a window of 1500 x 2000, the scales are 1.5 and 1:
    // without match_ the smaller, 1, lets all of the reference fit; match_ 0 follows the width, 1
    // the height, and 0.5 gives about 1.22.
    pixelsPerUnit_ =
        match_ ? std::pow(scale.x, 1 - *match_) * std::pow(scale.y, *match_) : std::min(scale.x, scale.y);
    rect().root(screen / pixelsPerUnit_, pixelsPerUnit_);
}

void UiCanvas::fitAll() {
    static Vector2Int fitted;
    if (fitted == Window::size()) return;
    fitted = Window::size();
    for (UiCanvas* canvas : everyCanvas()) canvas->fit();
}

const UiCanvas& UiCanvas::outermost() const {
    const UiCanvas* root = this;
    for (const SceneObject* each = object().parent(); each; each = each->parent()) {
        if (const auto* above = each->get<UiCanvas>()) root = above;
    }
    return *root;
}

// From the lowest to the topmost. Nested canvases stand beside the one that they belong to.
const std::vector<UiCanvas*>& UiCanvas::inOrder() {
    static auto& sorted = *new std::vector<UiCanvas*>;
    static std::uint32_t sortedAt = 0;
    if (sortedAt == UiRect::version()) return sorted;
    sortedAt = UiRect::version();
    sorted.clear();
    for (UiCanvas* canvas : everyCanvas()) {
        if (canvas->isRunning()) sorted.push_back(canvas);
    }
    const auto rank = [](const UiCanvas* canvas) {
        const UiCanvas* root = &canvas->outermost();
        // The outermost canvas and its id come first and keep a tree of canvases together. Within
        // it the outermost counts as 0, so a nested one with order -1 lies under it and one with
        // order 1 over it.
        return std::tuple(root->order_, root->id(), root == canvas ? 0 : canvas->order_, canvas->id());
    };
    std::sort(sorted.begin(), sorted.end(), [&](auto* a, auto* b) { return rank(a) < rank(b); });
    return sorted;
}

// What stands in the scene lies between the canvases over it and those behind it.
void UiCanvas::fromTopmost(const std::function<bool(CanvasSheet&, const SceneObject&)>& visit) {
    // `visit` returns true to end the round: hit() does so at its first find, while touchables()
    // goes through all and so lists the topmost first.
    const auto& all = inOrder();
    const auto visitThose = [&](bool liesOverScene) {
        for (std::size_t i = all.size(); i-- > 0;) {
            if ((all[i]->outermost().order_ >= 0) != liesOverScene) continue;
            if (visit(*all[i]->sheet_, all[i]->object())) return true;
        }
        return false;
    };
    if (visitThose(true)) return;
    for (PlacedCanvas* canvas : PlacedCanvas::fromTopmost()) {
        if (visit(*canvas->sheet_, canvas->sheetRoot())) return;
    }
    visitThose(false);
}

SceneObject* UiCanvas::hit(Vector2 pixel) {
    SceneObject* found = nullptr;
    fromTopmost([&](CanvasSheet& sheet, const SceneObject& root) {
        found = sheet.hit(root, pixel);
        return found != nullptr;
    });
    return found;
}

std::vector<UiCanvas::Touchable> UiCanvas::touchables() {
    std::vector<Touchable> all;
    fromTopmost([&](CanvasSheet& sheet, const SceneObject& root) {
        sheet.addTouchables(root, all);
        return false;
    });
    return all;
}

bool UiCanvas::prepare() { return sheet_->prepare(object()); }

Rect UiCanvas::prepareAll() {
    // Sizes come first, since fitting can change the interface, and the order and lists below are
    // made from the result.
    fitAll();
    UiRect::tellResized();
    // A copy, as inOrder() would refill its own list if preparing changed the interface.
    const std::vector<UiCanvas*> all = inOrder();
    const Vector2 window{float(Window::size().x), float(Window::size().y)};
    float hidden = 0;
    // From the topmost down, ending when the window is covered, so canvases below that are neither
    // prepared nor, in drawAll(), drawn.
    for (auto canvas = all.rbegin(); canvas != all.rend() && hidden < window.y; ++canvas) {
        (*canvas)->prepare();
        hidden = std::max(hidden, (*canvas)->sheet_->hidden());
    }
    // What is left above the covered part: 300 of 1920 rows covered leaves 1620 from 300 upwards.
    return {0, hidden, window.x, std::max(window.y - hidden, 0.0f)};
}

void UiCanvas::drawAll() {
    const std::vector<UiCanvas*>& all = inOrder();
    std::size_t lowest = all.size();
    // Looking down from the top, this stops at the first canvas that covers the window, or at 0
    // when none does.
    while (lowest > 0 && !all[--lowest]->sheet_->hidesAll()) {
    }
    for (std::size_t i = lowest; i < all.size(); ++i) all[i]->sheet_->draw();
}

// --- canvases in the scene ---

static std::vector<PlacedCanvas*>& touchableCanvases() {
    static auto& all = *new std::vector<PlacedCanvas*>;
    return all;
}

PlacedCanvas::PlacedCanvas() : sheet_(std::make_unique<CanvasSheet>()) {}
PlacedCanvas::~PlacedCanvas() { takesTouches(false); }

void PlacedCanvas::takesTouches(bool takes) {
    // Taken out first, so it stands there once at most, and a repeated call puts it on top of its
    // equals.
    std::erase(touchableCanvases(), this);
    if (takes) touchableCanvases().push_back(this);
}

void PlacedCanvas::drawSheet(const Matrix4& toPicture) { sheet_->draw(sheetRoot(), toPicture); }

// The last one goes first among equals.
std::vector<PlacedCanvas*> PlacedCanvas::fromTopmost() {
    std::vector<PlacedCanvas*> all(touchableCanvases().rbegin(), touchableCanvases().rend());
    std::ranges::stable_sort(all, std::ranges::greater(), &PlacedCanvas::touchRank);
    return all;
}
