#version 330
in vec2 place, other, local;
in vec4 tint;

uniform sampler2D _MainTex;

out vec4 result;

#include glitch

#ifdef PLAIN
void main()
{
    result = picture(place) * tint;
}
#else
#ifdef CLIPPED
#else
uniform sampler2D _MaskTex;
// Mixed over the picture's own colours by its alpha.
uniform vec4 _FillColor;
uniform float _Gray;
#endif

// Up to three regions: where a point lies in them (and the slant), then half sizes and soft edges.
uniform int _ClipCount;
uniform vec4 _ClipRows[6];
uniform vec4 _ClipSizes[3];

#ifdef SIGNAL
// As over a bad line: fine rows, a bright band that wanders down, and now and then a flicker.
uniform float _PlayTime;

vec3 received(vec3 color)
{
    float rows = 0.86 + 0.14 * sin(local.y * 0.9);
    float band = smoothstep(0.93, 1.0, sin(local.y * 0.006 + _PlayTime * 1.7));
    float flicker = fract(sin(floor(_PlayTime * 15.0) * 12.9898) * 43758.5453);
    vec3 cool = mix(color, vec3(dot(color, vec3(0.299, 0.587, 0.114))) * vec3(0.78, 1.0, 1.12), 0.45);
    return cool * rows * (flicker > 0.9 ? 0.82 : 1.0) * (1.0 + band * 0.35);
}
#endif

float inside()
{
    float share = 1.0;
    for (int i = 0; i < _ClipCount; i++)
    {
        vec4 size = _ClipSizes[i];
        vec2 at = vec2(dot(_ClipRows[i * 2].xyz, vec3(local, 1)), dot(_ClipRows[i * 2 + 1].xyz, vec3(local, 1)));
        at.x -= _ClipRows[i * 2].w * at.y / (2.0 * max(size.y, 1e-6));
        vec2 room = size.xy - abs(at);
        vec2 edge = vec2(size.z > 0.0 ? room.x / size.z : step(0.0, room.x) * 2.0, size.w > 0.0 ? room.y / size.w : step(0.0, room.y) * 2.0);
        share *= clamp(edge.x, 0.0, 1.0) * clamp(edge.y, 0.0, 1.0);
    }
    return share;
}

#ifdef CLIPPED
void main()
{
    result = picture(place) * tint * inside();
}
#else
void main()
{
    vec4 color = picture(place) * tint * (texture(_MaskTex, other).a * inside());
    color.rgb = mix(color.rgb, _FillColor.rgb * color.a, _FillColor.a);
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), _Gray);
#ifdef SIGNAL
    color.rgb = min(received(color.rgb), vec3(color.a));
#endif
    result = color;
}
#endif
#endif
