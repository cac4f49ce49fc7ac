#version 330
// Sprites, skeletons, particles, lines and full-screen copies.
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec2 uv2;
layout(location = 3) in vec4 color;

uniform mat4 _Place;
uniform vec4 _Tint = vec4(1), _Color = vec4(1);
// Scale and offset of the main picture.
uniform vec4 _MainTex_ST = vec4(1, 1, 0, 0);
// 1 where the main picture was drawn by a camera, whose rows begin at the bottom.
uniform float _Flip;

out vec2 place, other, local;
out vec4 tint;

void main()
{
    local = position.xy;
    place = vec2(uv.x, _Flip > 0.5 ? 1.0 - uv.y : uv.y) * _MainTex_ST.xy + _MainTex_ST.zw;
    other = uv2;
    tint = color * _Tint * _Color;
    tint.rgb *= tint.a;
    gl_Position = _Place * vec4(position, 1);
}
