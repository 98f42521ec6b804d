// Sprites, lines, particles, interface, letters: triangles that are already placed.
#ifdef VERTEX
layout(location = 0) in vec3 corner;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 tint;
layout(location = 3) in vec3 mode;  // glow, which picture (in 255ths; 0: none), grey (0.5: only the outline, filled)

out vec2 uv;
out vec4 colour;
flat out vec3 how;

void main() {
  gl_Position = vec4(corner, 1.0);
  uv = vec2(place.x, 1.0 - place.y);  // pictures are stored from their top, places in them count from the bottom
  colour = vec4(tint.rgb * tint.a, tint.a);
  how = mode;
}
#else
uniform sampler2D first, second, third, fourth;  // colours are multiplied with their alpha
in vec2 uv;
in vec4 colour;
flat in vec3 how;
out vec4 result;

void main() {
  float which = how.y * 255.0;
  vec4 seen = vec4(1.0);
  if (which > 3.5) seen = textureLod(fourth, uv, 0.0);
  else if (which > 2.5) seen = textureLod(third, uv, 0.0);
  else if (which > 1.5) seen = textureLod(second, uv, 0.0);
  else if (which > 0.5) seen = textureLod(first, uv, 0.0);
  if (how.z > 0.25 && how.z < 0.75) seen = vec4(seen.a);
  vec4 c = colour * seen;
  c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), step(0.75, how.z));
  result = vec4(c.rgb, c.a * (1.0 - how.x));  // what glows adds light and covers nothing
}
#endif
