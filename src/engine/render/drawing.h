// Draws the scene: for each camera the background, the shadows, the ground, what covers, and what is
// see-through.
//
// Everything is drawn into memory first, and then goes to the window or into a picture, so that both look the
// same. Background, scene, canvases and the whole picture are kept there, and each is drawn again only where
// it has changed; the scene not even there while a canvas hides it.
//
// Without a graphics card the time goes into large pictures. Those that stand upright, as they are or with a
// mere tint, are drawn several times as fast as others, as long as nothing that they lie among needs depths.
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
    // A flat picture over the square around the place's middle that is one unit wide and high.
    static void picture(Drawable& drawable, const Matrix4& place, Color tint, const GpuTexture& picture);
    static void mesh(Drawable& drawable, Mesh& mesh, const Matrix4& place, const GpuTexture* picture);
    static Quaternion eyeRotation();  // of the camera that looks
    // From the world, or from a place in it, to the picture: for what draws itself by other means.
    static const Matrix4& view();
    static Matrix4 view(const Matrix4& place);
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
