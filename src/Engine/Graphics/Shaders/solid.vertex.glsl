#version 330
// Meshes. BONES move them, LINE draws the hull around them: each is a text of its own, because without a graphics card both sides of a
// question are worked out for every point.
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
layout(location = 4) in uvec4 joints;
layout(location = 5) in vec4 weights;

uniform mat4 _World, _ViewProjection;
uniform vec4 _Tint = vec4(1), _Color = vec4(1);
// Scale and offset of the main picture.
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
uniform float _Flip, _Focus;
uniform float _Outline = 0.0036;
#ifdef BONES
// Three rows a bone.
uniform vec4 _Bones[192];
#endif

out vec2 place;
out vec3 facing, at;
out vec4 tint;
#ifdef STILL
#include fog
#include light
out vec3 shade, spot;
out vec2 sunAndFog;
#endif
// Passes that only settle depths must find the same places.
invariant gl_Position;

void main()
{
#ifdef BONES
    vec4 x = vec4(0), y = vec4(0), z = vec4(0), rest = vec4(position, 1);
    for (int i = 0; i < 4; i++)
    {
        int bone = int(joints[i]) * 3;
        x += weights[i] * _Bones[bone];
        y += weights[i] * _Bones[bone + 1];
        z += weights[i] * _Bones[bone + 2];
    }
    vec4 point = vec4(dot(x, rest), dot(y, rest), dot(z, rest), 1);
    vec3 way = vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal));
#else
    vec4 point = _World * vec4(position, 1);
    vec3 way = mat3(_World) * normal;
#endif
    way = normalize(way);
#ifdef LINE
#ifdef BONES
    vec3 outwards = way;
#else
    // Where flat faces meet, still meshes keep a common way out in place of joints.
    vec3 outwards = joints.w > 0u ? mat3(_World) * (vec3(joints.xyz) - 128.0) * (3.0 / 127.0 / length(_World[0].xyz)) : way;
#endif
    // The hull grows with the distance, so that the line keeps its width on the screen.
    point.xyz += outwards * (_Outline * (_ViewProjection * point).w / _Focus);
#endif
    at = point.xyz;
    facing = way;
#ifdef STILL
    shade = shadeOf(way);
    spot = spotOf(at, way);
    sunAndFog = vec2(dot(way, _LightDirection), fogAt(at));
#endif
    place = vec2(uv.x, _Flip > 0.5 ? 1.0 - uv.y : uv.y) * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color * _Tint * _Color;
#ifdef LINE
    // Lines lie a little farther away, or they would be dotted where two parts touch. Flat views have no depth to spare.
    point.xyz += vec3(_ViewProjection[0].w, _ViewProjection[1].w, _ViewProjection[2].w) * 0.012;
#endif
    gl_Position = _ViewProjection * point;
}
