/*
 * Draws through OpenGL ES and remembers the context's bindings and settings in one shared record,
 * current, so that calls which would change nothing are left out. Drawing starts with drawOn,
 * which picks the target and resets the area; values are then set on a shader, and draw sends
 * state, program, vertex array and scissor before the triangles. In a rehearsal, clears, draws and
 * shader values leave prints in current instead of reaching the card, and the prints are folded
 * into one answer. While Redrawing::draw runs, clears and draws on its target are repeated for
 * each limited area that they touch.
 */
#include "engine/graphics/gpu.h"

#include <GLES3/gl3.h>

#include <GLES2/gl2ext.h>

#include <bit>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/graphics/redrawing.h"
#include "engine/platform/window.h"

namespace {

// The state that the graphics context is in, so that nothing is set twice. Whoever frees a name clears it
// here, because the driver gives it to the next thing.
struct {
    // Zero means what it means to GL: no program, the default vertex array, the window's
    // framebuffer.
    GLuint shader = 0, array = 0, target = 0;
    std::array<GLuint, 16> textures{}, samplers{};
    GpuState state;
    // Makes the next apply() send every setting, whatever state holds. It starts true because
    // nothing has been sent yet, and clears set it again because they open the masks on their own.
    bool isFresh = true;
    Vector2Int size;
    int drawCalls = 0;
    std::int64_t triangles = 0;
    // One counter serves textures, meshes and targets alike, so that new contents get different
    // numbers even across kinds.
    std::uint64_t editions = 0;
    std::optional<Rect> area;            // that was asked for
    // Empty while the scissor test is off.
    std::optional<Rect> cut;             // that the card was told
    const GpuTarget* limited = nullptr;  // only some areas of it are drawn
    const GpuTarget* drawnOn = nullptr;
    std::vector<Rect> limits;            // these
    Rect place = Redrawing::Everywhere;  // of what is being drawn
    bool isRehearsal = false;
    // Zero stands for the whole area in the first, and in the second for no print given by
    // expect().
    std::uint64_t areaPrint = 0, meshPrint = 0;
    std::vector<Redrawing::Step> steps;                   // of the rehearsal so far
    std::vector<std::vector<std::uint64_t>> valuePrints;  // of each shader, by its name
} current;

// Of values that have no padding.
template <class... Values>
std::uint64_t printOf(const Values&... values) {
    // Hashes the raw bytes of each value and folds them in from left to right. The rotation and
    // the product make the order count, so (a, b) and (b, a) differ. std::hash only has to agree
    // with itself within one run, so prints must not be stored for a later one. Padding bytes
    // would be hashed too and could make equal values differ.
    std::uint64_t print = 1;
    for (const std::string_view bytes :
         {std::string_view(reinterpret_cast<const char*>(&values), sizeof values)...})
        print = std::rotl(print, 5) * 0x9e3779b97f4a7c15 + std::hash<std::string_view>{}(bytes);
    return print;
}

// Notes a step in a rehearsal, and tells whether this is one.
template <class... Values>
bool rehearsed(Rect place, const Values&... values) {
    if (!current.isRehearsal) return false;
    // The area goes in first, so the same drawing under another area counts as another step.
    current.steps.push_back({printOf(current.areaPrint, values...), place});
    return true;
}

// The first test matters when both pointers are null: without it, drawing before any drawOn would
// count as limited and have no parts to draw in.
bool isLimited() { return current.limited && current.limited == current.drawnOn; }

// Notes a shader's value in a rehearsal, and tells whether this is one.
template <class T>
bool rehearsedValue(GLuint shader, int place, const T& value) {
    // A negative place has nothing to note, but a rehearsal must still answer true, so that the
    // caller doesn't go on to glUniform.
    if (!current.isRehearsal || place < 0) return current.isRehearsal;
    // Prints are found by program name and then by place, and stay until they are overwritten, as
    // uniforms stay in a program. Gpu::draw mixes all those of its shader into its step.
    if (current.valuePrints.size() <= shader) current.valuePrints.resize(shader + 1);
    std::vector<std::uint64_t>& prints = current.valuePrints[shader];
    if (prints.size() <= std::size_t(place)) prints.resize(std::size_t(place) + 1);
    prints[std::size_t(place)] = printOf(value);
    return true;
}

void cut(std::optional<Rect> area) {
    // The exchange stores the new area and compares the old one in one go, so the record is
    // already right when the GL calls follow.
    if (std::exchange(current.cut, area) == area) return;
    if (!area) return glDisable(GL_SCISSOR_TEST);
    glEnable(GL_SCISSOR_TEST);
    glScissor(int(area->x), int(area->y), int(area->width), int(area->height));
}

// Works on the area that was asked for; of a target that is drawn in parts, on each of them that the place
// touches.
template <class Work>
void inEachPart(Rect place, const Work& work) {
    const std::optional<Rect> asked = current.area ? std::optional(widened(*current.area)) : std::nullopt;
    // Without limits the work runs exactly once, even if the asked area is empty. With limits it
    // may run several times or not at all, so it must be something that can be repeated, such as
    // one clear or one draw call.
    if (!isLimited()) {
        cut(asked);
        return work();
    }
    for (const Rect limit : current.limits) {
        // Without an asked area the limit is shared with itself and stays whole.
        const Rect part = shared(limit, asked.value_or(limit));
        if (isEmpty(part) || !overlap(part, place)) continue;
        cut(part);
        work();
    }
}

// The last unit is for making and changing textures.
constexpr int WorkUnit = 15;

// A texture on the work unit is about to be changed, and changes go to the active unit.
void bindTexture(int unit, GLuint name) {
    const bool isBound = current.textures[std::size_t(unit)] == name;
    // The work unit is activated even when the texture is already bound there, because
    // glTexParameteri and glTexSubImage2D act on whichever unit is active. For the other units a
    // texture already in place needs no call, and the active unit stays as it was.
    if (!isBound || unit == WorkUnit) glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    if (isBound) return;
    glBindTexture(GL_TEXTURE_2D, name);
    current.textures[std::size_t(unit)] = name;
}

// Reads this copy of a picture and no other.
GLuint samplerFor(int copy) {
    static std::vector<GLuint> samplers;
    // Samplers are made up to the wanted one, so that the index in the list is the number of the
    // copy. They are kept until the program ends.
    while (samplers.size() <= std::size_t(copy)) {
        GLuint name = 0;
        glGenSamplers(1, &name);
        const auto only = GLfloat(samplers.size());
        glSamplerParameteri(name, GL_TEXTURE_MIN_FILTER, only > 0 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
        // Equal lower and upper limits leave one level: for copy 2 both are 2, whatever size the
        // picture is drawn at. A bound sampler replaces the texture's own filters and wrapping,
        // which is why those are set here as well.
        glSamplerParameterf(name, GL_TEXTURE_MIN_LOD, only);
        glSamplerParameterf(name, GL_TEXTURE_MAX_LOD, only);
        glSamplerParameteri(name, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(name, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        samplers.push_back(name);
    }
    return samplers[std::size_t(copy)];
}

void bindSampler(int unit, GLuint name) {
    if (std::exchange(current.samplers[std::size_t(unit)], name) != name) glBindSampler(GLuint(unit), name);
}

// Blue comes first in memory, as it does in windows, where the driver knows that order. One that draws in
// software is several times as fast with it.
GLenum colorOrder() {
    // Asked once, at the first call, which needs a context that is already up.
    static const GLenum order = [] {
        GLint count = 0;
        glGetIntegerv(GL_NUM_EXTENSIONS, &count);
        for (GLuint i = 0; i < GLuint(count); ++i) {
            const auto* const name = reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, i));
            if (std::string_view(name) == "GL_EXT_texture_format_BGRA8888") return GL_BGRA_EXT;
        }
        return GL_RGBA;
    }();
    return order;
}

void sendColors(int level, Vector2Int size, const void* pixels) {
    const GLenum order = colorOrder();
    // The BGRA extension wants the same unsized name as internal format and as format, while RGBA
    // gets the sized GL_RGBA8.
    glTexImage2D(GL_TEXTURE_2D, level, GLint(order == GL_RGBA ? GL_RGBA8 : order), size.x, size.y, 0, order,
                 GL_UNSIGNED_BYTE, pixels);
}

void bindArray(GLuint name) {
    if (current.array != name) glBindVertexArray(current.array = name);
}

void bindTarget(GLuint name) {
    if (current.target != name) glBindFramebuffer(GL_FRAMEBUFFER, current.target = name);
}

}  // namespace

// --- textures ---

GpuTexture::GpuTexture(Vector2Int size, Format format) : size_(size), format_(format) {
    Window::needGraphics();
    edition_ = ++current.editions;
    glGenTextures(1, &name_.value);
    bindTexture(WorkUnit, name_.value);
    if (format == Depth) {
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, size.x, size.y);
        // Reading it answers how much of the neighbourhood lies behind the given depth.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    } else if (format == Gray) {
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, size.x, size.y);
    } else {
        sendColors(0, size, nullptr);
    }
    // GL's default for shrinking reads smaller levels, which these textures don't have; without
    // this line the colour ones would be incomplete and give no picture.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

// True when all of the picture was opaque.
static bool multiplyByAlpha(Pixels& pixels) {
    std::vector<std::uint8_t>& bytes = pixels.bytes;
    bool isOpaque = true;
    // Four bytes a pixel with alpha last. Adding 127 before dividing rounds to the nearest: 201 at
    // alpha 128 gives (25728 + 127) / 255 = 101, where plain division would give 100. Opaque
    // pixels are skipped because the product would leave them as they are.
    for (std::size_t i = 0; i < bytes.size(); i += 4) {
        if (bytes[i + 3] == 255) continue;
        isOpaque = false;
        for (std::size_t c = i; c < i + 3; ++c)
            bytes[c] = std::uint8_t((bytes[c] * bytes[i + 3] + 127) / 255);
    }
    return isOpaque;
}

static void putBlueFirst(Pixels& pixels) {
    std::uint8_t* const bytes = pixels.bytes.data();
    for (std::size_t i = 0; i < pixels.bytes.size(); i += 4) std::swap(bytes[i], bytes[i + 2]);
}

// The smaller levels are made here: a driver that draws in software would compile a program for it first.
GpuTexture::GpuTexture(Pixels image) : size_(image.size), isOpaque_(multiplyByAlpha(image)) {
    Window::needGraphics();
    edition_ = ++current.editions;
    glGenTextures(1, &name_.value);
    bindTexture(WorkUnit, name_.value);
    // Done once before the loop, because each smaller level is made from the one before and so
    // inherits the order.
    if (colorOrder() == GL_BGRA_EXT) putBlueFirst(image);
    for (int level = 0;; ++level) {
        sendColors(level, image.size, image.bytes.data());
        // GL needs the chain down to 1 by 1 for a mipmap filter, so that level is sent before the
        // loop ends. A picture that tests as false is sent once and never halved.
        if (!image || image.size == Vector2Int{1, 1}) break;
        image = image.halved();
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

GpuTexture::~GpuTexture() {
    // A texture that was moved from, or never made, holds name 0 and has nothing to give back.
    if (!name_.value) return;
    // One texture may sit on several units, so all are searched. GL unbinds a deleted texture by
    // itself; a stale entry would make bindTexture skip a new texture that gets the same name.
    for (GLuint& bound : current.textures) {
        if (bound == name_.value) bound = 0;
    }
    glDeleteTextures(1, &name_.value);
}

void GpuTexture::write(Vector2Int at, Vector2Int size, const void* pixels) {
    edition_ = ++current.editions;
    bindTexture(WorkUnit, name_.value);
    // Rows of single bytes may have a width that is no multiple of four, and GL's default
    // alignment would skip bytes between them. Colour rows are multiples of four anyway, so the
    // setting can stay.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, at.x, at.y, size.x, size.y, GL_RED, GL_UNSIGNED_BYTE, pixels);
}

void GpuTexture::repeatSideways() const {
    // The setting belongs to the texture and lasts, so only the first call reaches the driver.
    if (std::exchange(repeats_, true)) return;
    bindTexture(WorkUnit, name_.value);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
}

// --- shaders ---

static GLuint compile(GLenum kind, std::string_view text) {
    // The version line has to come first in the source, so it is sent as a separate part ahead of
    // the text. The #line lets the compiler's notes count lines from the start of the caller's
    // text. Lengths are passed along, so the text needs no closing zero.
    const std::string_view start =
        "#version 300 es\nprecision highp float;\n"
        "precision highp sampler2D;\nprecision highp sampler2DShadow;\n#line 1\n";
    const GLchar* const parts[] = {start.data(), text.data()};
    const GLint lengths[] = {GLint(start.size()), GLint(text.size())};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 2, parts, lengths);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (!done) {
        char notes[2048];
        glGetShaderInfoLog(shader, sizeof notes, nullptr, notes);
        throw std::runtime_error(std::string("A shader doesn't compile: ") + notes);
    }
    return shader;
}

GpuShader::GpuShader(std::string_view vertex, std::string_view fragment) {
    Window::needGraphics();
    name_.value = glCreateProgram();
    const GLuint halves[] = {compile(GL_VERTEX_SHADER, vertex), compile(GL_FRAGMENT_SHADER, fragment)};
    for (const GLuint half : halves) {
        glAttachShader(name_.value, half);
        // Only marks the half for deletion; GL keeps it as long as it is attached to the program.
        glDeleteShader(half);
    }
    glLinkProgram(name_.value);
    GLint done = 0, count = 0;
    glGetProgramiv(name_.value, GL_LINK_STATUS, &done);
    if (!done) {
        char notes[2048];
        glGetProgramInfoLog(name_.value, sizeof notes, nullptr, notes);
        throw std::runtime_error(std::string("A shader's halves don't fit: ") + notes);
    }
    glGetProgramiv(name_.value, GL_ACTIVE_UNIFORMS, &count);
    // glUniform1i below writes to the program in use, so this one must be current before the units
    // are given out.
    glUseProgram(current.shader = name_.value);
    int units = 0;
    for (GLint i = 0; i < count; ++i) {
        char name[128];
        GLint size = 0;
        GLenum kind = 0;
        glGetActiveUniform(name_.value, GLuint(i), sizeof name, nullptr, &size, &kind, name);
        Value value{name, glGetUniformLocation(name_.value, name), -1};
        // Each sampler gets its own unit, from 0 upwards in the order GL lists them, and keeps it
        // for the shader's life. That is why set() for a texture only binds and never sends a
        // uniform. Unit 15 is also the work unit, so samplers should stay below it.
        if (kind == GL_SAMPLER_2D || kind == GL_SAMPLER_2D_SHADOW)
            glUniform1i(value.location, value.unit = units++);
        values_.push_back(std::move(value));
    }
}

GpuShader::~GpuShader() {
    if (!name_.value) return;
    if (current.shader == name_.value) current.shader = 0;
    glDeleteProgram(name_.value);
}

// A place is an index into values_, not a GL location. It stays valid as long as the shader does,
// so callers may look it up once and keep it.
int GpuShader::place(std::string_view name) const {
    const auto found = std::ranges::find(values_, name, &Value::name);
    return found == values_.end() ? -1 : int(found - values_.begin());
}

// Makes the shader the current one, because values go to that one.
int GpuShader::locationOf(int place) const {
    // GL ignores a uniform sent to location −1, so setting a value that the shader doesn't use has
    // no effect, and no program is switched for it.
    if (place < 0) return -1;
    if (current.shader != name_.value) glUseProgram(current.shader = name_.value);
    return values_[std::size_t(place)].location;
}

void GpuShader::set(int place, float value) {
    if (!rehearsedValue(name_.value, place, value)) glUniform1f(locationOf(place), value);
}
void GpuShader::set(int place, Vector2 value) {
    if (!rehearsedValue(name_.value, place, value)) glUniform2f(locationOf(place), value.x, value.y);
}
void GpuShader::set(int place, Vector3 value) {
    if (!rehearsedValue(name_.value, place, value)) glUniform3f(locationOf(place), value.x, value.y, value.z);
}
void GpuShader::set(int place, Color value) {
    if (!rehearsedValue(name_.value, place, value))
        glUniform4f(locationOf(place), value.r, value.g, value.b, value.a);
}
void GpuShader::set(int place, const Matrix4& value) {
    if (!rehearsedValue(name_.value, place, value))
        glUniformMatrix4fv(locationOf(place), 1, GL_FALSE, value.data);
}
void GpuShader::set(int place, const GpuTexture& texture, std::optional<int> copy) {
    // The print is the texture's edition and not its name, so a texture whose content was replaced
    // gives another step even though it is the same object.
    if (place < 0 || rehearsedValue(name_.value, place, texture.edition_)) return;
    const int unit = values_[std::size_t(place)].unit;
    bindTexture(unit, texture.name_.value);
    // Sampler 0 hands the choice of level back to the texture's own settings. It must be sent too,
    // or a sampler from an earlier drawing would stay on the unit.
    bindSampler(unit, copy ? samplerFor(*copy) : 0);
}

// --- triangles ---

void GpuMesh::make() {
    if (array_.value) return bindArray(array_.value);
    Window::needGraphics();
    glGenVertexArrays(1, &array_.value);
    glGenBuffers(1, &vertices_.value);
    glGenBuffers(1, &indices_.value);
    // The vertex array records the index buffer and the attributes that are set while it is bound,
    // so it has to be bound before the lines that follow.
    bindArray(array_.value);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_.value);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.value);
    GLsizei stride = 0;
    // A layout of {2, 2, Bytes} gives 8 + 8 + 4 = 20 bytes a vertex, with the parts at offsets 0,
    // 8 and 16.
    for (const int part : layout_) stride += part == Bytes ? 4 : part * 4;
    std::size_t offset = 0;
    for (GLuint location = 0; location < layout_.size(); ++location) {
        const int part = layout_[location];
        glEnableVertexAttribArray(location);
        // Bytes is −4, so its absolute value is the number of components. They are normalized, so
        // 255 arrives in the shader as 1.0.
        glVertexAttribPointer(location, std::abs(part), part == Bytes ? GL_UNSIGNED_BYTE : GL_FLOAT,
                              part == Bytes, stride, reinterpret_cast<const void*>(offset));
        offset += part == Bytes ? 4 : std::size_t(part) * 4;
    }
}

GpuMesh::~GpuMesh() {
    if (!array_.value) return;
    if (current.array == array_.value) current.array = 0;
    glDeleteVertexArrays(1, &array_.value);
    glDeleteBuffers(1, &vertices_.value);
    glDeleteBuffers(1, &indices_.value);
}

// Fresh memory each time it must grow; otherwise the old memory is given up first, so that nobody waits for
// a frame that is still being drawn from it.
static void fill(GLenum kind, const void* data, std::size_t bytes, std::size_t& room) {
    // Half as much again is reserved: 1000 bytes make room for 1500, and a later 1400 fits without
    // growing. The whole content is replaced at each call, so callers must pass everything and not
    // just what changed.
    if (bytes > room) room = bytes + bytes / 2;
    glBufferData(kind, GLsizeiptr(room), nullptr, GL_STREAM_DRAW);
    glBufferSubData(kind, 0, GLsizeiptr(bytes), data);
}

void GpuMesh::vertices(const void* data, std::size_t bytes) {
    make();
    edition_ = ++current.editions;
    // Unlike the index buffer, this binding isn't part of the vertex array, so make() doesn't
    // restore it.
    glBindBuffer(GL_ARRAY_BUFFER, vertices_.value);
    fill(GL_ARRAY_BUFFER, data, bytes, vertexRoom_);
}

void GpuMesh::triangles(std::span<const std::uint32_t> indices) {
    make();
    edition_ = ++current.editions;
    // Needs no glBindBuffer: make() has bound the vertex array, and the index buffer comes with
    // it.
    fill(GL_ELEMENT_ARRAY_BUFFER, indices.data(), indices.size_bytes(), indexRoom_);
    indexCount_ = indices.size();
}

// --- targets ---

GpuTarget::GpuTarget(Vector2Int size, Kind kind) : size_(size) {
    Window::needGraphics();
    texture_ = GpuTexture(size, kind.color ? GpuTexture::Color : GpuTexture::Depth);
    const auto makeFrame = [&](GpuName& name) {
        glGenFramebuffers(1, &name.value);
        bindTarget(name.value);
        glFramebufferTexture2D(GL_FRAMEBUFFER, kind.color ? GL_COLOR_ATTACHMENT0 : GL_DEPTH_ATTACHMENT,
                               GL_TEXTURE_2D, texture_.name_.value, 0);
    };
    // The flat frame shares the texture but never gets the depth buffer. The full frame is made
    // second so that it is still bound when the renderbuffer is attached and the status is
    // checked.
    makeFrame(flatName_);
    makeFrame(name_);
    if (kind.color && kind.depth) {
        glGenRenderbuffers(1, &depth_.value);
        glBindRenderbuffer(GL_RENDERBUFFER, depth_.value);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth_.value);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        throw std::runtime_error("The graphics card can't draw into memory");
    }
}

GpuTarget::~GpuTarget() {
    if (!name_.value) return;
    for (const GLuint name : {name_.value, flatName_.value}) {
        // GL falls back to the window when the bound frame is deleted, and this brings the record
        // along.
        if (current.target == name) bindTarget(0);
        glDeleteFramebuffers(1, &name);
    }
    // GL ignores name 0, which is what targets without a depth buffer hold. The texture goes
    // afterwards with its own destructor.
    glDeleteRenderbuffers(1, &depth_.value);
}

static void copy(GLuint from, GLuint to, Rect area, int margin = 0) {
    const int left = int(area.x), bottom = int(area.y), right = int(area.max().x), top = int(area.max().y);
    // The scissor also cuts blits, so it must be off. The next clear or draw sets it again through
    // inEachPart.
    cut({});
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    // Pixels are copied one to one, moved right by the margin: with a margin of 40, column 0 lands
    // on column 40. The right and top edges are not included.
    glBlitFramebuffer(left, bottom, right, top, margin + left, bottom, margin + right, top,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // Binds both the reading and the drawing side again, because bindTarget knows only one name
    // for the two.
    glBindFramebuffer(GL_FRAMEBUFFER, current.target = to);
}

void GpuTarget::copyTo(const GpuTarget& target) const {
    if (rehearsed(Redrawing::Everywhere, name_.value, target.name_.value)) return;
    target.texture_.edition_ = ++current.editions;
    if (current.limited != &target)
        return copy(name_.value, target.name_.value, {0, 0, float(size_.x), float(size_.y)});
    // Outside the limits the other target keeps what it has.
    for (const Rect limit : current.limits) copy(name_.value, target.name_.value, limit);
}

void GpuTarget::copyToWindow() const {
    constexpr Color Margins{0.06f, 0.14f, 0.25f, 1};
    if (Window::margin() > 0) {
        bindTarget(0);
        current.area.reset();
        Gpu::clear(Margins);
    }
    copy(name_.value, 0, {0, 0, float(size_.x), float(size_.y)}, Window::margin());
}

Pixels GpuTarget::read() const {
    Pixels upsideDown(size_), result(size_);
    bindTarget(name_.value);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, size_.x, size_.y, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.bytes.data());
    // GL hands over the lowest row first, and the result starts with the top one: at a height of
    // 4, row 0 comes from row 3. Colours stay multiplied by their alpha.
    for (int y = 0; y < size_.y; ++y) {
        std::memcpy(result.at(0, y), upsideDown.at(0, size_.y - 1 - y), std::size_t(size_.x) * 4);
    }
    return result;
}

// --- drawing ---

void Gpu::drawOn(const GpuTarget& target, bool isFlat) {
    // Set in a rehearsal too, because Redrawing::within turns corners into pixels with it.
    current.size = target.size_;
    const GLuint name = isFlat ? target.flatName_.value : target.name_.value;
    if (rehearsed(Redrawing::Everywhere, name, target.size_)) return wholeArea();
    // Depths are read within the drawing that makes them, whose steps hold their causes.
    if (target.texture_.format_ != GpuTexture::Depth) target.texture_.edition_ = ++current.editions;
    bindTarget(name);
    current.drawnOn = &target;
    wholeArea();
}

// Only remembered here. The card hears of it at the next clear or draw, in inEachPart.
void Gpu::area(Rect pixels) {
    if (current.isRehearsal)
        current.areaPrint = printOf(pixels);
    else
        current.area = pixels;
}

void Gpu::wholeArea() {
    if (current.isRehearsal) {
        current.areaPrint = 0;
        return;
    }
    current.area.reset();
    glViewport(0, 0, current.size.x, current.size.y);
}

void Gpu::clear(Color color) {
    if (rehearsed(Redrawing::Everywhere, color)) return;
    // glClear obeys the write masks, and an earlier draw may have closed them: Raise and Lower
    // turn colour off, and Test and Ignore turn depth writing off.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(255);
    current.isFresh = true;
    // Multiplied by alpha like all stored colours: {1, 0.5, 0, 0.5} clears to {0.5, 0.25, 0, 0.5}.
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    inEachPart(Redrawing::Everywhere,
               [] { glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT); });
}

void Gpu::clearDepth() {
    if (rehearsed(Redrawing::Everywhere)) return;
    glStencilMask(255);
    glDepthMask(GL_TRUE);
    current.isFresh = true;
    inEachPart(Redrawing::Everywhere, [] { glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT); });
}

static void toggle(GLenum what, bool on) {
    if (on)
        glEnable(what);
    else
        glDisable(what);
}

static void apply(const GpuState& state) {
    // A reference, so current.state may only be overwritten at the very end, after all
    // comparisons.
    const GpuState& old = current.state;
    const bool all = std::exchange(current.isFresh, false);
    // These settings are the same for every draw and are sent only along with a full refresh.
    if (all) {
        glFrontFace(GL_CW);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glDepthFunc(GL_LEQUAL);
        glStencilMask(255);
    }
    if (all || old.blend != state.blend) toggle(GL_BLEND, state.blend);
    if (all || old.depth != state.depth) {
        toggle(GL_DEPTH_TEST, state.depth != GpuState::Ignore);
        glDepthMask(state.depth == GpuState::TestAndWrite);
    }
    if (all || old.sides != state.sides) {
        toggle(GL_CULL_FACE, state.sides != GpuState::Both);
        // GL is told which side to drop, so showing backs means culling fronts.
        glCullFace(state.sides == GpuState::Back ? GL_FRONT : GL_BACK);
    }
    if (all || old.stencil != state.stencil || old.level != state.level) {
        const bool masks = state.stencil == GpuState::Raise || state.stencil == GpuState::Lower;
        toggle(GL_STENCIL_TEST, state.stencil != GpuState::Off);
        // In the order of GpuState::Stencil.
        constexpr GLenum Tests[] = {GL_ALWAYS, GL_EQUAL, GL_NOTEQUAL, GL_EQUAL, GL_EQUAL, GL_ALWAYS};
        constexpr GLenum Changes[] = {GL_KEEP, GL_KEEP, GL_KEEP, GL_INCR, GL_DECR, GL_REPLACE};
        // Raise at level 0 turns the 0s under a shape into 1s, Inside at level 1 then draws only
        // there, and Lower at level 1 turns them back to 0. The number changes only where the
        // depth test passes as well.
        glStencilFunc(Tests[state.stencil], state.level, 255);
        glStencilOp(GL_KEEP, GL_KEEP, Changes[state.stencil]);
        glColorMask(!masks, !masks, !masks, !masks);
    }
    current.state = state;
}

void Gpu::draw(const GpuMesh& mesh, GpuShader& shader, const GpuState& state) {
    draw(mesh, shader, state, 0, mesh.indexCount_);
}

void Gpu::draw(const GpuMesh& mesh, GpuShader& shader, const GpuState& state, std::size_t firstIndex,
               std::size_t indexCount) {
    // Taken and cleared before anything can return, so a print meant for this draw can't reach a
    // later one.
    std::uint64_t print = std::exchange(current.meshPrint, 0);
    if (indexCount == 0) return;
    const GLuint name = shader.name_.value;
    if (current.isRehearsal) {
        // Without an expected print the edition stands for the mesh's content. The first index is
        // added because one mesh may hold several pieces.
        if (!print) print = printOf(mesh.edition_, firstIndex);
        if (name < current.valuePrints.size()) {
            for (const std::uint64_t value : current.valuePrints[name]) print = printOf(print, value);
        }
        return void(rehearsed(current.place, print, name, state, indexCount));
    }
    // Leaves before any state is sent when none of the limits is touched.
    if (!Redrawing::within(current.place)) return;
    apply(state);
    if (current.shader != name) glUseProgram(current.shader = name);
    bindArray(mesh.array_.value);
    inEachPart(current.place, [&] {
        glDrawElements(GL_TRIANGLES, GLsizei(indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(firstIndex * sizeof(std::uint32_t)));
        // Counted once for each part, so a draw that is cut into three areas counts three times.
        ++current.drawCalls;
        current.triangles += std::int64_t(indexCount / 3);
    });
}

void Gpu::finish() { glFinish(); }

std::uint64_t Gpu::rehearse(const std::function<void()>& drawing) {
    // The destructor ends the rehearsal even when the drawing throws. Texture and mesh uploads are
    // not held back by the flag: they still happen and still take new editions.
    struct Rehearsal {
        Rehearsal() { current.isRehearsal = true; }
        ~Rehearsal() { current.isRehearsal = false; }
    } const untilReturn;
    // Starts from the whole area, so that the area left by an earlier rehearsal doesn't change the
    // answer.
    current.areaPrint = 0;
    current.steps.clear();
    drawing();
    std::uint64_t all = 1;
    for (const Redrawing::Step& step : current.steps) all = printOf(all, step.print);
    return all;
}

// Hands the list over without copying. What the move leaves behind doesn't matter, because
// rehearse() clears it first. To be called after a rehearsal and before the next.
std::vector<Redrawing::Step> Redrawing::takeSteps() { return std::move(current.steps); }

void Redrawing::draw(const GpuTarget& target, const std::vector<Rect>& areas,
                     const std::function<void()>& drawing) {
    // Lifts the limits on every way out, exceptions included. They apply only while the drawing is
    // on this target, so other targets used in between are drawn whole.
    struct Limit {
        ~Limit() { current.limited = nullptr; }
    } const untilReturn;
    current.limited = &target;
    current.limits = areas;
    drawing();
}

bool Redrawing::within(Rect pixels) {
    // Kept even when the answer is no, and used by the draws that follow until the next call. A
    // rehearsal always answers yes, so that steps are noted wherever they lie.
    current.place = pixels;
    return current.isRehearsal || !isLimited() ||
           std::ranges::any_of(current.limits, [&](Rect limit) { return overlap(pixels, limit); });
}

bool Redrawing::within(Rect flat, const Matrix4& toPicture) {
    // The matrix is stored column by column, and the corners have z = 0, so the third column is
    // left out.
    const float* m = toPicture.data;
    const Vector2 size{float(current.size.x), float(current.size.y)}, end = flat.max();
    Vector2 low{1e6f, 1e6f}, high = -low;
    for (const Vector2 p : {flat.min(), {flat.x, end.y}, end, {end.x, flat.y}}) {
        const float w = m[3] * p.x + m[7] * p.y + m[15];
        // Dividing by a w of zero or less would give a point that means nothing, so the whole
        // picture is assumed.
        if (w <= 0) return within(Everywhere);  // behind the viewer
        const Vector2 seen{(m[0] * p.x + m[4] * p.y + m[12]) / w, (m[1] * p.x + m[5] * p.y + m[13]) / w};
        // From −1…1 to pixels: on 800 by 600, a corner seen at (0, 0.5) becomes (400, 450). The
        // size comes from the last drawOn, which must have run before.
        const Vector2 pixel = (seen + Vector2{1, 1}) / 2 * size;
        low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
        high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
    }
    return within(Rect{low.x, low.y, high.x - low.x, high.y - low.y});
}

bool Redrawing::notesCopy() { return rehearsed(Everywhere); }

// For a mesh that is filled anew with the same content: its edition would change each time, but
// this print can stay the same. It serves the next draw only, and 0 counts as none.
void Redrawing::expect(std::uint64_t print) { current.meshPrint = print; }

int Gpu::drawCalls() { return current.drawCalls; }
std::int64_t Gpu::triangles() { return current.triangles; }
