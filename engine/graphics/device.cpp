/*
 * Draws view lists with OpenGL ES 3 and hands out the finished picture, as pixels or on the
 * screen. Begin frees what belonged to dead assets, fits the buffers to the size and clears; each
 * Draw then uploads its list and goes through the batches in order; Read or Show averages the
 * samples and ends the picture. After that nothing may be drawn until the next Begin, because the
 * samples are given up and other framebuffers are bound. Models and textures are uploaded when a
 * batch first needs them. The context must be current throughout.
 */
#include "engine/graphics/device.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <stdexcept>

#include "engine/assets.h"
#include "engine/log.h"

namespace engine {
namespace {

// Samples for each pixel of `drawn`. Its colour and depth buffers must agree on the number, or the
// framebuffer is incomplete.
constexpr int kSamples = 4;

// A corner of a model as the device holds it; the shell's are the same places with other normals.
struct BodyCorner {
  Vec3 position;
  // Three signed bytes of direction, and in the fourth 0 for the body or 127 for the shell.
  // Attribute has them normalized, so the shader gets 0 or 1 there.
  int8_t normal[4];
  uint32_t colour;
};

// One type serves four programs: a uniform that a program lacks gets the location -1, and OpenGL
// ignores values sent there.
struct Program {
  GLuint id = 0;
  GLint seen, depths, light, shade, values;
};

// A `corners` of 0 marks an empty slot. The weak pointer lets the asset die, which is how Forget
// learns that the buffers can go.
struct DeviceModel {
  std::weak_ptr<Asset> owner;
  GLuint corners = 0, indices = 0;
  GLsizei count = 0;
};

struct DeviceTexture {
  std::weak_ptr<Asset> owner;
  GLuint id = 0;
  // The asset's version at the last upload; a different one makes Get send pixels again.
  uint32_t version = 0;
};

GLuint Compile(GLenum kind, const std::string& name, const std::string& source) {
  // The version has to be the first line of a shader, so the sources do not carry it themselves.
  std::string text = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
  if (kind == GL_VERTEX_SHADER) text += "#define VERTEX\n";
  // With the count started anew, line numbers in the driver's messages match the source and not
  // the text put before it.
  text += "#line 1\n" + source;
  GLuint shader = glCreateShader(kind);
  const char* start = text.c_str();
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (!good) {
    char fault[2000] = "";
    glGetShaderInfoLog(shader, sizeof(fault), nullptr, fault);
    throw std::runtime_error("shader \"" + name + "\": " + fault);
  }
  return shader;
}

Program Build(const std::string& name, const std::string& source) {
  // Both stages come from one source, which can tell them apart by VERTEX.
  GLuint vertex = Compile(GL_VERTEX_SHADER, name, source), fragment = Compile(GL_FRAGMENT_SHADER, name, source);
  Program program;
  program.id = glCreateProgram();
  glAttachShader(program.id, vertex);
  glAttachShader(program.id, fragment);
  glLinkProgram(program.id);
  // This only marks them: OpenGL keeps an attached shader until its program is deleted.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint good = 0;
  glGetProgramiv(program.id, GL_LINK_STATUS, &good);
  if (!good) {
    char fault[2000] = "";
    glGetProgramInfoLog(program.id, sizeof(fault), nullptr, fault);
    throw std::runtime_error("shader \"" + name + "\": " + fault);
  }
  auto place = [&](const char* uniform) { return glGetUniformLocation(program.id, uniform); };
  program.seen = place("seen");
  program.depths = place("depths");
  program.light = place("light");
  program.shade = place("shade");
  program.values = place("values");
  return program;
}

// Normals of the outline's shell: corners at one place share theirs, so that the shell has no gaps at sharp edges.
std::vector<Vec3> ShellNormals(const Model& model) {
  // Each triangle adds its unit normal to the sums at its three places, then each corner reads the
  // sum of its own place. Faces of (1,0,0), (0,1,0) and (0,0,1) that meet give about (0.58, 0.58,
  // 0.58) to the corners there. Large and small triangles weigh the same.
  std::unordered_map<uint64_t, Vec3> sums(model.corners.size());
  auto key = [](Vec3 p) {  // 21 bits for each coordinate, 1/4096 of a unit apart
    // 0.5 becomes 2048; -1 becomes -4096, which the mask turns into 2093056. Places 512 units
    // apart along an axis share a key, so a model has to be smaller than that.
    auto part = [](float v) { return uint64_t(int64_t(std::lround(v * 4096)) & 0x1fffff); };
    return part(p.x) | part(p.y) << 21 | part(p.z) << 42;
  };
  for (size_t i = 0; i + 2 < model.indices.size(); i += 3) {
    Vec3 a = model.corners[model.indices[i]].position, b = model.corners[model.indices[i + 1]].position,
         c = model.corners[model.indices[i + 2]].position;
    Vec3 face = Cross(b - a, c - a).Normalized();
    for (Vec3 p : {a, b, c}) sums[key(p)] += face;
  }
  std::vector<Vec3> normals;
  for (const Model::Corner& corner : model.corners) {
    Vec3 sum = sums[key(corner.position)].Normalized();
    // When the result is zero the corner's own normal stands in, so that the shell has a direction
    // there.
    normals.push_back(sum == Vec3{} ? corner.normal : sum);
  }
  return normals;
}

template <class T>
void Upload(GLenum target, GLuint buffer, const std::vector<T>& data, GLenum use) {
  // Replaces the buffer's whole content and leaves it bound. For an index buffer that binding
  // belongs to the current vertex array, so callers bind theirs first.
  glBindBuffer(target, buffer);
  glBufferData(target, GLsizeiptr(data.size() * sizeof(T)), data.data(), use);
}

void Attribute(GLuint index, GLint size, GLenum type, size_t stride, size_t offset, GLuint divisor = 0) {
  glEnableVertexAttribArray(index);
  // Types other than float are normalized: an unsigned byte of 255 or a signed one of 127 arrives
  // as 1. The last argument is an offset into the buffer that is bound to GL_ARRAY_BUFFER at this
  // moment, which the vertex array remembers.
  glVertexAttribPointer(index, size, type, type != GL_FLOAT, GLsizei(stride), reinterpret_cast<const void*>(offset));
  glVertexAttribDivisor(index, divisor);
}

}  // namespace

// Drawing goes to `drawn`, whose samples can neither serve as a texture nor be read as pixels;
// Resolve brings them to `plain`, which allows both.
struct GraphicsDevice::Parts {
  Program flat, body, blur, spotlight;
  GLuint flatArray = 0, bodyArray = 0, corners = 0, indices = 0, instances = 0;
  GLuint drawn = 0, drawnColour = 0, drawnDepth = 0;  // with several samples a pixel
  GLuint plain = 0, plainColour = 0;                  // the same, one sample a pixel
  int width = 0, height = 0, calls = 0;
  bool whole = false;                   // the picture is finished, and only the plain one is left of it
  std::vector<DeviceModel> models;      // by handle
  std::vector<DeviceTexture> textures;  // by handle
  // Scratch space of Send, kept so that it is not allocated for each strip.
  std::vector<uint32_t> upload;

  void Resize(int newWidth, int newHeight);
  void Resolve();
  void Finish();
  void Forget();
  const DeviceModel& Get(const std::shared_ptr<Model>& asset);
  GLuint Get(const std::shared_ptr<Texture>& asset);
  void Send(const Texture& texture, const Texture::Part& part);  // to the bound one
  const Program& For(ViewList::Program program) const;
  void Light(const ViewList& list, const Lighting& lighting);  // for all bodies that follow
  void DrawBodies(const ViewList& list, const ViewList::Batch& batch);
  void DrawFlat(const ViewList::Batch& batch);
};

GraphicsDevice::GraphicsDevice(const std::function<std::string(const std::string& name)>& source)
    : parts_(std::make_unique<Parts>()) {
  Parts& p = *parts_;
  for (auto [name, program] : {std::pair("flat", &p.flat), std::pair("body", &p.body), std::pair("blur", &p.blur),
                               std::pair("spotlight", &p.spotlight)}) {
    *program = Build(name, source(name));
  }
  // Uniforms are set on the program in use, so this comes first. Each picture then belongs to the
  // texture unit of its index, as DrawFlat binds them.
  glUseProgram(p.flat.id);
  const char* const pictures[] = {"first", "second", "third", "fourth"};
  static_assert(std::size(pictures) == ViewList::kTextures);
  for (GLint unit = 0; unit < GLint(ViewList::kTextures); ++unit) {
    glUniform1i(glGetUniformLocation(p.flat.id, pictures[unit]), unit);
  }
  for (GLuint* buffer : {&p.corners, &p.indices, &p.instances}) glGenBuffers(1, buffer);
  glGenVertexArrays(1, &p.flatArray);
  glGenVertexArrays(1, &p.bodyArray);
  glBindVertexArray(p.flatArray);
  // The buffers are still empty. The vertex array remembers which buffer each attribute reads, so
  // this layout is set once and finds whatever Draw uploads later.
  glBindBuffer(GL_ARRAY_BUFFER, p.corners);
  using Corner = ViewList::FlatCorner;
  Attribute(0, 3, GL_FLOAT, sizeof(Corner), offsetof(Corner, x));
  Attribute(1, 2, GL_FLOAT, sizeof(Corner), offsetof(Corner, uv));
  Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(Corner), offsetof(Corner, colour));
  Attribute(3, 3, GL_UNSIGNED_BYTE, sizeof(Corner), offsetof(Corner, glow));
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, p.indices);
  glGenFramebuffers(1, &p.drawn);
  glGenRenderbuffers(1, &p.drawnColour);
  glGenRenderbuffers(1, &p.drawnDepth);
  glGenFramebuffers(1, &p.plain);
  glGenTextures(1, &p.plainColour);
}

GraphicsDevice::~GraphicsDevice() {
  Parts& p = *parts_;
  for (const Program& program : {p.flat, p.body, p.blur, p.spotlight}) glDeleteProgram(program.id);
  // Slots emptied by Forget hold 0, which the delete calls ignore.
  for (const DeviceModel& model : p.models) {
    glDeleteBuffers(1, &model.corners);
    glDeleteBuffers(1, &model.indices);
  }
  for (const DeviceTexture& texture : p.textures) glDeleteTextures(1, &texture.id);
  for (GLuint buffer : {p.corners, p.indices, p.instances}) glDeleteBuffers(1, &buffer);
  for (GLuint array : {p.flatArray, p.bodyArray}) glDeleteVertexArrays(1, &array);
  for (GLuint buffer : {p.drawnColour, p.drawnDepth}) glDeleteRenderbuffers(1, &buffer);
  for (GLuint buffer : {p.drawn, p.plain}) glDeleteFramebuffers(1, &buffer);
  glDeleteTextures(1, &p.plainColour);
}

void GraphicsDevice::Parts::Resize(int newWidth, int newHeight) {
  // The storage is kept while the size stays the same; a new size throws the old picture away.
  if (width == newWidth && height == newHeight) return;
  width = newWidth;
  height = newHeight;
  glBindRenderbuffer(GL_RENDERBUFFER, drawnColour);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, GL_RGBA8, width, height);
  glBindRenderbuffer(GL_RENDERBUFFER, drawnDepth);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, GL_DEPTH_COMPONENT24, width, height);
  glBindFramebuffer(GL_FRAMEBUFFER, drawn);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, drawnColour);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, drawnDepth);
  glBindTexture(GL_TEXTURE_2D, plainColour);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  // Clamped, so that a blur at one edge does not take in colours from the opposite one.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glBindFramebuffer(GL_FRAMEBUFFER, plain);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, plainColour, 0);
}

// Averages the samples of what has been drawn so far.
void GraphicsDevice::Parts::Resolve() {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, plain);
  // A scissor would cut the copy. Both rectangles below must be the same, as OpenGL ES does not
  // scale while it averages samples; scaling waits for Show.
  glDisable(GL_SCISSOR_TEST);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// Phones keep samples and depths in the chip while they draw: they would be written out for nobody.
void GraphicsDevice::Parts::Finish() {
  if (std::exchange(whole, true)) return;
  Resolve();
  constexpr GLenum kDone[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
  // Resolve has left `drawn` bound for reading, so it is the samples and depths that are given up,
  // not `plain`. Hence the flag: a second Resolve would copy undefined colours.
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, GLsizei(std::size(kDone)), kDone);
}

// Frees what the device holds of assets that are gone, a look at each in turn.
void GraphicsDevice::Parts::Forget() {
  for (DeviceModel& model : models) {
    // A slot that was never used has an expired owner as well, so only one with buffers is looked
    // at further.
    if (!model.corners || !model.owner.expired()) continue;
    glDeleteBuffers(1, &model.corners);
    glDeleteBuffers(1, &model.indices);
    model = {};
  }
  for (DeviceTexture& texture : textures) {
    if (!texture.id || !texture.owner.expired()) continue;
    glDeleteTextures(1, &texture.id);
    texture = {};
  }
}

// The buffers are made once and not compared with the model later, so corners changed afterwards
// do not show. The reference holds until `models` grows in a later call.
const DeviceModel& GraphicsDevice::Parts::Get(const std::shared_ptr<Model>& asset) {
  Model& model = *asset;
  if (models.size() <= model.handle) models.resize(model.handle + 1);
  DeviceModel& held = models[model.handle];
  if (held.corners) return held;
  std::vector<Vec3> shell = ShellNormals(model);
  std::vector<BodyCorner> corners;
  corners.reserve(model.corners.size() * 2);
  auto add = [&](const Model::Corner& corner, Vec3 normal, int8_t isShell) {
    // 127 steps each way: 0.5 becomes 64 and -1 becomes -127.
    auto part = [](float v) { return int8_t(std::lround(v * 127)); };
    corners.push_back({corner.position, {part(normal.x), part(normal.y), part(normal.z), isShell}, corner.colour});
  };
  for (const Model::Corner& corner : model.corners) add(corner, corner.normal, 0);
  for (size_t i = 0; i < shell.size(); ++i) add(model.corners[i], shell[i], 127);
  std::vector<uint32_t> indices(model.indices.begin(), model.indices.end());
  auto first = uint32_t(model.corners.size());
  for (size_t i = 0; i + 2 < model.indices.size(); i += 3) {
    // The shell's corners follow the body's, and its triangles turn the other way, so that culling
    // keeps those that face away from the viewer. With 8 corners, the triangle 0, 1, 2 gets the
    // shell triangle 8, 10, 9.
    for (size_t turned : {i, i + 2, i + 1}) indices.push_back(first + model.indices[turned]);
  }
  glGenBuffers(1, &held.corners);
  glGenBuffers(1, &held.indices);
  Upload(GL_ARRAY_BUFFER, held.corners, corners, GL_STATIC_DRAW);
  Upload(GL_ELEMENT_ARRAY_BUFFER, held.indices, indices, GL_STATIC_DRAW);
  held.count = GLsizei(indices.size());
  held.owner = asset;
  return held;
}

GLuint GraphicsDevice::Parts::Get(const std::shared_ptr<Texture>& asset) {
  Texture& texture = *asset;
  static uint32_t lastHandle = 0;
  // Handles start at 1, so that 0 can mean that a texture has none yet; slot 0 stays empty.
  if (!texture.handle) texture.handle = ++lastHandle;
  if (textures.size() <= texture.handle) textures.resize(texture.handle + 1);
  DeviceTexture& held = textures[texture.handle];
  if (held.id && held.version == texture.version) return held.id;
  const size_t there = std::max(texture.coverage.size(), texture.pixels.size());
  // With neither a reader nor enough pixels the held version stays as it was, so the next call
  // looks again. Before the first upload the answer is 0.
  if (!texture.read && there < size_t(texture.width) * size_t(texture.height)) return held.id;  // a film's, before it
  const bool fresh = !held.id;
  if (fresh) glGenTextures(1, &held.id);
  held.version = texture.version;
  held.owner = asset;
  glBindTexture(GL_TEXTURE_2D, held.id);
  if (fresh) {
    // Before the pixels: drivers make room for smaller copies, a third more, while a texture could still use them.
    GLint wrap = texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.width, texture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  }
  // A reader sends its rows straight to the bound texture, at full width, and `changed` is not
  // consulted.
  if (texture.read) {
    texture.read([&](int from, int rows, const uint32_t* pixels) {
      glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, texture.width, rows, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    });
    return held.id;
  }
  // A new texture has undefined storage, and a new version without parts does not say what
  // changed: both are sent whole.
  if (fresh || texture.changed.empty()) texture.changed = {{0, 0, texture.width, texture.height}};
  for (const Texture::Part& part : texture.changed) Send(texture, part);
  texture.changed.clear();
  return held.id;
}

void GraphicsDevice::Parts::Send(const Texture& texture, const Texture::Part& part) {
  constexpr int kRows = 64;  // they stay in the processor's cache until the driver copies them
  // A part 150 rows high goes in strips of 64, 64 and 22.
  for (int from = 0; from < part.height; from += kRows) {
    const int rows = std::min(kRows, part.height - from);
    upload.clear();
    for (int y = part.y + from; y < part.y + from + rows; ++y) {
      const size_t first = size_t(y) * size_t(texture.width) + size_t(part.x), end = first + size_t(part.width);
      if (texture.coverage.empty()) {
        std::transform(&texture.pixels[first], texture.pixels.data() + end, std::back_inserter(upload), Multiplied);
      } else {
        // One kind of textures for all: drivers may finish their programs anew for another.
        std::transform(&texture.coverage[first], texture.coverage.data() + end, std::back_inserter(upload),
                       [](uint32_t alpha) { return alpha * 0x01010101; });
      }
    }
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y + from, part.width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                    upload.data());
  }
}

void GraphicsDevice::Begin(int width, int height, Colour background) {
  Parts& p = *parts_;
  p.Forget();
  p.Resize(width, height);
  p.calls = 0;
  p.whole = false;
  glBindFramebuffer(GL_FRAMEBUFFER, p.drawn);
  glViewport(0, 0, width, height);
  // glClear heeds the scissor. Depths are not cleared here, as Draw does it for each list.
  glDisable(GL_SCISSOR_TEST);
  glClearColor(background.r, background.g, background.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glEnable(GL_BLEND);
  // Colours come already multiplied by their alpha, so the source counts in full.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // DrawBodies relies on clockwise fronts when it chooses which side to cull.
  glFrontFace(GL_CW);
}

void GraphicsDevice::Parts::DrawBodies(const ViewList& list, const ViewList::Batch& batch) {
  glBindVertexArray(bodyArray);  // first: making a new model's buffers binds them to the current array
  const DeviceModel& model = Get(batch.model);
  glBindBuffer(GL_ARRAY_BUFFER, model.corners);
  Attribute(0, 3, GL_FLOAT, sizeof(BodyCorner), offsetof(BodyCorner, position));
  Attribute(1, 4, GL_BYTE, sizeof(BodyCorner), offsetof(BodyCorner, normal));
  Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(BodyCorner), offsetof(BodyCorner, colour));
  glBindBuffer(GL_ARRAY_BUFFER, instances);
  using One = ViewList::BodyInstance;
  // OpenGL ES 3.0 has no draw call that starts at a later instance, so the batch's offset goes
  // into the attributes, which are set anew for each batch. With a divisor of 1 they advance by
  // instance and not by corner.
  size_t first = batch.first * sizeof(One);
  Attribute(3, 4, GL_FLOAT, sizeof(One), first + offsetof(One, x), 1);
  Attribute(4, 4, GL_FLOAT, sizeof(One), first + offsetof(One, y), 1);
  Attribute(5, 4, GL_FLOAT, sizeof(One), first + offsetof(One, z), 1);
  Attribute(6, 4, GL_UNSIGNED_BYTE, sizeof(One), first + offsetof(One, colour), 1);
  Attribute(7, 4, GL_UNSIGNED_BYTE, sizeof(One), first + offsetof(One, tint), 1);
  Attribute(8, 4, GL_UNSIGNED_BYTE, sizeof(One), first + offsetof(One, rim), 1);
  Attribute(9, 4, GL_UNSIGNED_BYTE, sizeof(One), first + offsetof(One, outline), 1);
  Attribute(10, 3, GL_FLOAT, sizeof(One), first + offsetof(One, rimPower), 1);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, model.indices);
  glEnable(GL_CULL_FACE);
  // Mirroring turns clockwise triangles into counterclockwise ones, so the other side has to go.
  glCullFace(batch.mirrored ? GL_FRONT : GL_BACK);
  glDepthMask(GL_TRUE);
  if (batch.solid) glDisable(GL_BLEND);
  Vec2 half = list.GetView().half;
  if (batch.clip.width > 0) {
    Vec3 from = list.GetView().toView.Point({batch.clip.x, batch.clip.y, 0});
    // With a reach of 6 and 720 pixels, 3 becomes (0.5 + 1) / 2 * 720 = 540. Width and height are
    // differences of rounded edges, so clips that touch in the world also touch in pixels.
    auto pixel = [](float at, float reach, int size) { return int(std::lround((at / reach + 1) / 2 * float(size))); };
    int left = pixel(from.x, half.x, width), bottom = pixel(from.y, half.y, height);
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, pixel(from.x + batch.clip.width, half.x, width) - left,
              pixel(from.y + batch.clip.height, half.y, height) - bottom);
  }
  glDrawElementsInstanced(GL_TRIANGLES, model.count, GL_UNSIGNED_INT, nullptr, GLsizei(batch.count));
  // DrawFlat sets none of this itself: it counts on no scissor, no culling, no depth writing and
  // blending switched on.
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_CULL_FACE);
  glDepthMask(GL_FALSE);
  glEnable(GL_BLEND);
}

const Program& GraphicsDevice::Parts::For(ViewList::Program program) const {
  switch (program) {
    case ViewList::Program::Flat:
      return flat;
    case ViewList::Program::Body:
      return body;
    case ViewList::Program::Blur:
      return blur;
    default:
      return spotlight;
  }
}

void GraphicsDevice::Parts::Light(const ViewList& list, const Lighting& lighting) {
  const Vec3 from = lighting.from.Normalized();
  const Colour shade = lighting.shade;
  const Vec2 depths = list.DepthRange();
  // These go to the program in use, which must be the body's; Draw sees to that before it calls.
  glUniform2f(body.seen, list.GetView().half.x, list.GetView().half.y);
  glUniform3f(body.depths, depths.x, depths.y, list.Slice());
  glUniform3f(body.light, from.x, from.y, from.z);
  glUniform4f(body.shade, shade.r, shade.g, shade.b, shade.a);
}

void GraphicsDevice::Parts::DrawFlat(const ViewList::Batch& batch) {
  if (batch.program == ViewList::Program::Blur) {
    // The blur reads what has been drawn so far from the copy in `plain`, since a buffer cannot be
    // read while it is drawn to. Resolve changes the framebuffer bindings, so `drawn` is bound
    // again.
    Resolve();
    glBindFramebuffer(GL_FRAMEBUFFER, drawn);
    glBindTexture(GL_TEXTURE_2D, plainColour);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    // The smaller copies still show an earlier state and have to be made anew for each blur.
    glGenerateMipmap(GL_TEXTURE_2D);
    glUniform4f(blur.values, batch.material->GetFloat("_Size"), 0, 0, 0);
  } else if (batch.program == ViewList::Program::Spotlight) {
    const Vec4 centre = batch.material->GetVector("_Center");
    auto value = [&](const char* name) { return batch.material->GetFloat(name); };
    // Two vectors for the shader: the centre, then three numbers with a 0 to fill up.
    const float values[] = {centre.x,         centre.y,       centre.z,        centre.w,
                            value("_Slider"), value("_Pale"), value("_Reach"), 0};
    glUniform4fv(spotlight.values, 2, values);
  } else {
    // Stops at the first empty slot, so textures must fill the slots without gaps. The unit is
    // chosen before Get, which may bind the texture to upload it and would otherwise push out
    // another unit's.
    for (GLenum unit = 0; unit < ViewList::kTextures && batch.textures[unit]; ++unit) {
      glActiveTexture(GL_TEXTURE0 + unit);
      glBindTexture(GL_TEXTURE_2D, Get(batch.textures[unit]));
    }
    // A blur binds its picture to the active unit without choosing one, so the first has to be
    // active again.
    glActiveTexture(GL_TEXTURE0);
  }
  glBindVertexArray(flatArray);
  // The last argument counts bytes: a batch whose first index is 6 starts at 24.
  glDrawElements(GL_TRIANGLES, GLsizei(batch.count), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(batch.first * sizeof(uint32_t)));
}

void GraphicsDevice::Draw(const ViewList& list, const Lighting& lighting) {
  Parts& p = *parts_;
  if (list.Batches().empty()) return;
  // The index buffer's binding belongs to the current vertex array, so the flat one is bound
  // before the uploads.
  glBindVertexArray(p.flatArray);
  Upload(GL_ARRAY_BUFFER, p.corners, list.Corners(), GL_STREAM_DRAW);
  Upload(GL_ELEMENT_ARRAY_BUFFER, p.indices, list.Indices(), GL_STREAM_DRAW);
  Upload(GL_ARRAY_BUFFER, p.instances, list.Instances(), GL_STREAM_DRAW);

  // Depths are cleared only while the depth mask is on. Each list starts with empty depths, so a
  // later one covers an earlier one however far away its things lie.
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  glDepthMask(GL_FALSE);
  glDepthFunc(GL_LEQUAL);
  // Without bodies nothing writes depths, and there is nothing to test. With them, flat batches
  // are tested too but leave no depths of their own.
  if (list.Instances().empty()) {
    glDisable(GL_DEPTH_TEST);
  } else {
    glEnable(GL_DEPTH_TEST);
  }

  const Program* current = nullptr;
  for (const ViewList::Batch& batch : list.Batches()) {
    const Program* program = &p.For(batch.program);
    // Programs are changed only where neighbouring batches differ. `current` starts empty for each
    // list, so the lighting is also sent anew for each list that has bodies.
    if (std::exchange(current, program) != program) {
      glUseProgram(program->id);
      if (program == &p.body) p.Light(list, lighting);
    }
    ++p.calls;
    program == &p.body ? p.DrawBodies(list, batch) : p.DrawFlat(batch);
  }
}

Picture GraphicsDevice::Read() {
  Parts& p = *parts_;
  p.Finish();
  Picture picture{p.width, p.height, {}};
  picture.pixels.resize(size_t(p.width) * size_t(p.height));
  glBindFramebuffer(GL_READ_FRAMEBUFFER, p.plain);
  glReadPixels(0, 0, p.width, p.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  for (int y = 0; y < p.height / 2; ++y) {  // the device's first row is the lowest
    // With 5 rows, 0 and 4 change places, then 1 and 3; row 2 stays.
    std::swap_ranges(&picture.At(0, y), &picture.At(0, y) + p.width, &picture.At(0, p.height - 1 - y));
  }
  // Blending leaves its own alpha in the buffer. On a little-endian processor alpha is the top
  // byte, so this makes the picture opaque.
  for (uint32_t& pixel : picture.pixels) pixel |= 0xff000000;
  return picture;
}

void GraphicsDevice::Show(int width, int height) {
  Parts& p = *parts_;
  // Read and Show may both be called for one picture, in either order, as Finish does its work
  // only the first time. The copy below may scale because `plain` has one sample a pixel.
  p.Finish();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, p.plain);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, p.width, p.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

bool GraphicsDevice::Holds(int width, int height) const { return parts_->width == width && parts_->height == height; }

// Counts the batches drawn since the last Begin, over all lists.
int GraphicsDevice::DrawCalls() const { return parts_->calls; }

}  // namespace engine
