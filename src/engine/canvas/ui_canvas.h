// A sheet of user interface over the whole screen.
//
// Its rectangles count in units of a reference resolution, which may change while the game runs; the canvas
// scales so that this many units fit. Canvases are drawn by order; inside one of them parents come before
// children and earlier siblings before later ones. A canvas below another one keeps the place and scale of
// where it stands and is drawn before or after the rest of that canvas by an order of its own.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/scene/ui_projection.h"
#include "engine/scene/ui_rect.h"

class CanvasSheet;

class UiCanvas final : public Behaviour {
public:
    UiCanvas();
    ~UiCanvas() override;

    int order() const { return order_; }
    void order(int order) { set(order_, order); }
    Vector2 reference() const { return reference_; }
    void reference(Vector2 resolution) { set(reference_, resolution); }
    // 0: the reference width always fits; 1: the height; between: a compromise. None: both fit.
    std::optional<float> match() const { return match_; }
    void match(std::optional<float> match) { set(match_, match); }
    float pixelsPerUnit() const { return pixelsPerUnit_; }

    // The topmost object under the pixel that catches touches.
    static SceneObject* hit(Vector2 pixel);
    // All that catch them, with the pixels that they cover, from the topmost down.
    struct Touchable {
        Ref<SceneObject> object;
        TurnedRect pixels;
        std::optional<Rect> clip;
        bool isShown;  // rather than faded out

        bool contains(Vector2 pixel) const {
            return pixels.contains(pixel) && (!clip || clip->contains(pixel));
        }
    };
    static std::vector<Touchable> touchables();
    // Fits all canvases to the window. Once a frame, before anybody asks for places.
    static void fitAll();
    // Brings all that can be seen of them up to date, and tells in which part of the window they let the
    // scene be seen, in pixels; empty: they hide it.
    static Rect prepareAll();
    static void drawAll();  // as they were prepared
    // The part of drawing that happens before the graphics card; false when nothing changed.
    bool prepare();

    FIELDS(Behaviour, order_, reference_, match_)

protected:
    void whenCreated() override;
    void whenEnabled() override { fit(); }

private:
    template <class T>
    void set(T& value, T to) {
        value = to;
        fit();
        UiRect::touch();
    }
    static const std::vector<UiCanvas*>& inOrder();
    // Stops when the visitor says that it has found what it sought.
    static void fromTopmost(const std::function<bool(CanvasSheet& sheet, const SceneObject& root)>& visit);
    void fit();
    const UiCanvas& outermost() const;
    bool isNested() const { return object().parent() && object().parent()->rect(); }

    int order_ = 0;
    Vector2 reference_{1080, 1920};
    std::optional<float> match_;
    float pixelsPerUnit_ = 1;
    std::unique_ptr<CanvasSheet> sheet_;
};

// What a canvas needs that somebody else places and draws: one that stands in the scene.
class PlacedCanvas : public UiProjection {
protected:
    PlacedCanvas();
    ~PlacedCanvas();

    void takesTouches(bool takes);
    void drawSheet(const Matrix4& toPicture);

private:
    friend class UiCanvas;
    virtual const SceneObject& sheetRoot() const = 0;
    virtual std::pair<int, float> touchRank() const = 0;  // the highest is touched first
    static std::vector<PlacedCanvas*> fromTopmost();

    std::unique_ptr<CanvasSheet> sheet_;
};

// Cuts off what lies below its object and outside its rectangle.
class ClipArea final : public Behaviour {
public:
    FIELDS(Behaviour)
};

// What lies below its object shows only inside the graphic beside it, whatever shape that has.
class MaskArea final : public Behaviour {
public:
    bool showsItself = true;
    FIELDS(Behaviour, showsItself)
};
