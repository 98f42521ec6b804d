// A dark sheet with a round hole, around which it may be paler. Its corners' uv are places in the sheet's own units.
#ifdef VERTEX
layout(location = 0) in vec3 corner;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 tint;
out vec2 uv;
out vec4 colour;
void main() {
  gl_Position = vec4(corner, 1.0);
  uv = place;
  colour = vec4(tint.rgb * tint.a, tint.a);
}
#else
uniform vec4 values[2];  // the centre; the radius, how much paler at the hole, and up to which distance
in vec2 uv;
in vec4 colour;
out vec4 result;
void main() {
  float away = distance(uv, values[0].xy) - values[1].x;
  float pale = values[1].y * clamp(1.0 - away / max(values[1].z - values[1].x, 1.0), 0.0, 1.0);
  result = colour * clamp(away / max(fwidth(away), 0.0001) + 0.5, 0.0, 1.0) * (1.0 - pale);
}
#endif
