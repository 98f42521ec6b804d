// Bodies: two flat steps of light, one soft highlight at the upper left, light on the rim, and an outline.
// A model's corners come twice: as they are, and as a shell around it, turned inside out, that shows as the outline.
#ifdef VERTEX
layout(location = 0) in vec3 corner;
layout(location = 1) in vec4 normal;  // w: 1 on the shell
layout(location = 2) in vec4 paint;
// of the instance
layout(location = 3) in vec4 rowX;
layout(location = 4) in vec4 rowY;
layout(location = 5) in vec4 rowZ;
layout(location = 6) in vec4 tint;
layout(location = 7) in vec4 cover;
layout(location = 8) in vec4 rimLight;
layout(location = 9) in vec4 outline;
layout(location = 10) in vec3 more;  // power of the rim light, width of the outline, slice of the depth buffer

uniform vec2 seen;    // half width and height
uniform vec3 depths;  // nearest, farthest, thickness of a slice

out vec3 facing;
out vec4 colour;
flat out vec4 covering;
flat out vec4 edge;

void main() {
  vec4 at = vec4(corner, 1.0);
  vec3 view = vec3(dot(rowX, at), dot(rowY, at), dot(rowZ, at));
  // Normals turn with the cross products of the axes, so that they stay upright on stretched bodies.
  vec3 a = vec3(rowX.x, rowY.x, rowZ.x), b = vec3(rowX.y, rowY.y, rowZ.y), c = vec3(rowX.z, rowY.z, rowZ.z);
  vec3 turned = normalize(cross(b, c) * normal.x + cross(c, a) * normal.y + cross(a, b) * normal.z);
  if (dot(cross(a, b), c) < 0.0) turned = -turned;

  bool shell = normal.w > 0.5;
  if (shell) {
    view.xy += turned.xy / max(length(turned.xy), 0.05) * more.y;
    view.z += more.y;  // so that things that hardly stick out of each other have no line between them
  }
  float deep = clamp((view.z - depths.x) / (depths.y - depths.x), 0.0, 1.0);
  gl_Position = vec4(view.xy / seen, more.z - depths.z * (1.0 - deep), 1.0);
  if (shell && more.y <= 0.0) gl_Position = vec4(0.0, 0.0, 0.0, 1.0);  // no outline: it has no area

  facing = turned;
  // A strong light colours the outline too.
  colour = shell ? vec4(mix(outline.rgb, rimLight.rgb, clamp(more.x * 2.0 - 2.0, 0.0, 1.0)), tint.a) : paint * tint;
  covering = shell ? vec4(0.0) : cover;
  edge = shell ? vec4(0.0) : vec4(rimLight.rgb, more.x);
  if (shell) facing = vec3(0.0);
}
#else
uniform vec3 light;  // where it comes from, in the view; nowhere: it is off
uniform vec4 shade;  // what the dark side is multiplied with
in vec3 facing;
in vec4 colour;
flat in vec4 covering;
flat in vec4 edge;
out vec4 result;

// A hard step with a soft edge one pixel wide.
float Step(float from, float value) {
  float soft = max(fwidth(value), 0.001);
  return clamp((value - from) / soft + 0.5, 0.0, 1.0);
}

void main() {
  vec3 c = colour.rgb;
  float length2 = dot(facing, facing);
  if (length2 > 0.01) {
    vec3 n = facing * inversesqrt(length2);
    float on = dot(light, light);
    float bright = dot(c, vec3(0.3, 0.59, 0.11));
    vec3 gilded = covering.rgb * mix(0.2, 1.0, min(bright * 1.7, 1.0));  // light and dark parts stay what they are
    c = mix(c, mix(gilded, vec3(1.0), clamp(bright * 1.7 - 1.0, 0.0, 0.5)), covering.a);
    c *= mix(shade.rgb, vec3(1.0), Step(-0.12, dot(n, light) + 2.0 * (on - 1.0)));
    // Only where the surface bends: a flat one would be all light or none, and blink as it turns.
    float bent = clamp(length(fwidth(n)) * 200.0, 0.0, 1.0);
    c = mix(c, vec3(1.0), 0.3 * on * bent * Step(0.93, dot(n, normalize(light + vec3(0.0, 0.0, -1.0)))));
    float rim = 1.0 + n.z;  // 0 where the surface looks at the camera, 1 at the edge
    // White light floods the whole body. That of fire and frost lies on the very edge, so that who burns or freezes keeps
    // its colours; a stronger one reaches further. It is paler than paint, and fire turns yellow, not pink.
    float white = min(edge.r, min(edge.g, edge.b)), warm = clamp(edge.r - edge.b, 0.0, 1.0);
    float flood = mix(0.12, 0.9, white), inner = mix(0.2, 0.4, white);
    vec3 pale = mix(edge.rgb, vec3(1.0, 1.0, mix(1.0, edge.b, warm)), mix(0.25, 0.45, warm));
    float lit = flood + inner * Step(0.25, rim) + 0.6 * Step(0.5, rim);
    if (white < 0.5 && edge.a <= 1.0) lit = 0.04 + 0.8 * Step(0.68, rim);
    c = mix(c, pale, clamp(edge.a * lit, 0.0, 1.0));
  }
  result = vec4(c * colour.a, colour.a);
}
#endif
