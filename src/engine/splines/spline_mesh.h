// A round body along a path: the visible part of it is the clip window.
//
// Sliding a body moves the window and nothing else. The body is as thick as the path's points, is round under
// the head, and tapers towards its tail. Keys bend it sideways or change its thickness along a stretch of the
// path; whoever changes a key or a shape calls rebuild(). The mesh is made once, at the end of the frame.
#pragma once

#include "engine/scene/data_asset.h"
#include "engine/splines/spline.h"

class Mesh;

// How thick a body is along itself, as factors of the path's size, with smooth passages between them. The
// row is repeated every `length` units, or stretched once over the whole part when that is 0.
struct BodyShape final : DataAsset {
    std::vector<float> radii{1};
    float length = 0;

    float at(double along, double whole) const;
    FIELDS(DataAsset, radii, length)
};

// A stretch of the path, with an effect that grows over its first part and fades over its last.
struct SplineKey : Record {
    double from = 0, to = 1;
    float rise = 0.5f, fall = 0.5f;  // fractions of the stretch

    float weight(double fraction) const;  // 0 to 1
    FIELDS(Record, from, to, rise, fall)
};
struct OffsetKey final : SplineKey {
    Vector2 offset;  // to the right and up
    FIELDS(SplineKey, offset)
};
struct SizeKey final : SplineKey {
    float size = 0;  // added to the factor 1
    FIELDS(SplineKey, size)
};

class SplineMesh final : public Behaviour {
public:
    SplineMesh();
    ~SplineMesh() override;

    Spline* spline() const { return spline_.get(); }
    void spline(Spline* spline);  // by default the one on the same object
    double clipFrom() const { return clipFrom_; }
    double clipTo() const { return clipTo_; }
    void clip(double from, double to);

    std::shared_ptr<BodyShape> body, tail;  // none: plain and round
    float tailLength = 0.25f;               // of the visible body; 0 for a round end
    float neck = 1, neckLength = 0;  // how thick it is towards its front, and from how many units before
    float radius = 1;                // where the path's size is 1
    bool isOpen = false;             // a pipe: nothing rounds its ends off
    // Its rings stay upright where the path climbs, so that from above it looks the same there as elsewhere.
    bool isSeenFromAbove = true;
    std::vector<OffsetKey> offsets;
    std::vector<SizeKey> sizes;

    // The middle of the body where it is drawn, keys included, at a fraction of the path.
    SplineSample at(double fraction) const;

    const Mesh& mesh() const { return *mesh_; }  // in the object's own space

    void rebuild();
    static void rebuildChanged();  // the frame's part, after the splines

    FIELDS(Behaviour, spline_, clipFrom_, clipTo_, body, tail, tailLength, neck, neckLength, radius, isOpen,
           isSeenFromAbove, offsets, sizes)

private:
    class Shaping;

    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;
    void build();
    float thickness(double along, double length) const;
    SplineSample deformed(SplineSample at, double fraction) const;

    RefOrNone<Spline> spline_;
    double clipFrom_ = 0, clipTo_ = 1;
    std::shared_ptr<Mesh> mesh_;
    bool waitsForRebuild_ = false;
};
