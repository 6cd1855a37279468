// How surfaces are drawn, in the language of the graphics card.
//
// Vertices are those of a mesh. The material's values arrive as vec4, a number in r; the rest comes from the
// camera and the light.
#pragma once

#include <string>

extern const std::string SurfaceVertexShader;
extern const std::string SolidFragmentShader;
extern const std::string FlatFragmentShader;
extern const std::string ParticleFragmentShader;
extern const std::string ShadowFragmentShader;  // the look of shadows on an unseen surface
extern const std::string PlainVertexShader;     // a tinted picture and nothing else, at a third of the cost
extern const std::string PlainFragmentShader, ColorFragmentShader;
extern const std::string PictureFragmentShader;  // not even tinted, at half the cost again
extern const std::string InkedVertexShader;
extern const std::string InkedFragmentShader;
extern const std::string RimVertexShader;  // what lies around an inked body
extern const std::string RimFragmentShader;
extern const std::string RoundVertexShader;  // inked too, but seen from all sides
extern const std::string RoundFragmentShader;
extern const std::string OutlineVertexShader;
extern const std::string OutlineFragmentShader;
extern const std::string DepthVertexShader;  // for what throws the shadows
extern const std::string DepthFragmentShader;
extern const std::string BackgroundVertexShader;
extern const std::string BackgroundFragmentShader;
