#version 330
// Meshes, with or without bones.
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
uniform float _IsOutline, _Outline = 0.0036;
uniform int _BoneCount;
// Three rows a bone.
uniform vec4 _Bones[192];

out vec2 place;
out vec3 facing, at;
out vec4 tint;
// Passes that only settle depths must find the same places.
invariant gl_Position;

void main()
{
    vec4 point = _World * vec4(position, 1);
    vec3 way = mat3(_World) * normal;
    if (_BoneCount > 0)
    {
        mat4x3 moved = mat4x3(0);
        vec4 rest = vec4(position, 1);
        vec3 sum = vec3(0), turned = vec3(0);
        for (int i = 0; i < 4; i++)
        {
            if (weights[i] <= 0.0)
                continue;
            int bone = int(joints[i]) * 3;
            sum += weights[i] * vec3(dot(_Bones[bone], rest), dot(_Bones[bone + 1], rest), dot(_Bones[bone + 2], rest));
            turned += weights[i] * vec3(dot(_Bones[bone].xyz, normal), dot(_Bones[bone + 1].xyz, normal), dot(_Bones[bone + 2].xyz, normal));
        }
        point = vec4(sum, 1);
        way = turned;
    }
    way = normalize(way);
    // The hull grows with the distance, so that the line keeps its width on the screen.
    if (_IsOutline > 0.5)
    {
        vec3 outwards = way;
        // Where flat faces meet, still meshes keep a common way out in place of joints.
        if (_BoneCount == 0 && joints.w > 0u)
            outwards = mat3(_World) * (vec3(joints.xyz) - 128.0) * (3.0 / 127.0 / length(_World[0].xyz));
        point.xyz += outwards * (_Outline * (_ViewProjection * point).w / _Focus);
    }
    at = point.xyz;
    facing = way;
    place = vec2(uv.x, _Flip > 0.5 ? 1.0 - uv.y : uv.y) * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color * _Tint * _Color;
    // Lines lie a little farther away, or they would be dotted where two parts touch. Flat views have no depth to spare.
    if (_IsOutline > 0.5)
        point.xyz += vec3(_ViewProjection[0].w, _ViewProjection[1].w, _ViewProjection[2].w) * 0.012;
    gl_Position = _ViewProjection * point;
}
