// Shows, softly, what has been drawn so far behind it.
#ifdef VERTEX
layout(location = 0) in vec3 corner;
layout(location = 2) in vec4 tint;
out vec2 uv;
out vec4 colour;
void main() {
  gl_Position = vec4(corner, 1.0);
  uv = corner.xy * 0.5 + 0.5;
  colour = tint;
}
#else
uniform sampler2D picture;  // the scene so far, with its smaller copies
uniform vec4 values[2];     // x: how far the light spreads, in units of 1/720 of the width
in vec2 uv;
in vec4 colour;
out vec4 result;
void main() {
  vec2 size = vec2(textureSize(picture, 0));
  float spread = values[0].x * size.x / 720.0;
  float level = log2(max(spread, 1.0));
  vec2 reach = spread / size;
  vec3 sum = textureLod(picture, uv, level).rgb * 4.0;
  for (int i = 0; i < 4; ++i) {
    float side = i < 2 ? 1.0 : -1.0;
    vec2 straight = (i & 1) == 0 ? vec2(side, 0.0) : vec2(0.0, side);
    sum += textureLod(picture, uv + straight * reach * 1.5, level).rgb * 2.0;
    sum += textureLod(picture, uv + vec2(side, (i & 1) == 0 ? 1.0 : -1.0) * reach, level).rgb;
  }
  result = vec4(sum / 16.0 * colour.rgb, 1.0) * colour.a;
}
#endif
