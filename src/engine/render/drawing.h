// Draws the scene: for each camera the background, the shadows, what covers, and what is see-through.
//
// Everything is drawn into memory first, and then goes to the window or into a picture, so that both look the
// same. Background, scene and whole picture are kept there, and each is drawn again only where it has
// changed; the scene not even there while a canvas hides it. Whoever draws from outside the scene (canvases)
// finds the whole picture prepared as the target.
#pragma once

#include "engine/render/drawable.h"

class Mesh;
class ScenePicture;
class SunLight;
class ViewCamera;

class Drawing {
public:
    static void frame();      // to the window
    static Pixels picture();  // the same as an image
    static bool refresh();    // in memory only; false: nothing had changed

    // For what is drawn, inside its draw(): triangles of MeshVertex at a place in the world, with the
    // material's picture or another one.
    static void mesh(Drawable& drawable, const GpuMesh& mesh, const Matrix4& place, Color tint = {},
                     const GpuTexture* picture = nullptr);
    static void mesh(Drawable& drawable, Mesh& mesh, const Matrix4& place, const GpuTexture* picture);
    static Quaternion eyeRotation();  // of the camera that looks
    // From the world to the picture, for what draws itself by other means.
    static const Matrix4& view();
    static const ViewCamera* topmostCamera(Layer layer);  // of those that see it; none when none does

private:
    friend class Drawable;
    friend class ScenePicture;
    friend class SunLight;
    friend class ViewCamera;
    static void add(Drawable& drawable);
    static void remove(Drawable& drawable);
    static void add(ViewCamera& camera);
    static void remove(ViewCamera& camera);
    static void add(SunLight& light);
    static void remove(SunLight& light);
    static void add(ScenePicture& picture);
    static void remove(ScenePicture& picture);
};
