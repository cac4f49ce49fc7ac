#version 330
in vec2 place;
in vec3 facing, at;
in vec4 tint;

uniform sampler2D _MainTex;
uniform vec3 _Eye;
uniform vec4 _FogColor, _FillColor;
uniform vec2 _FogRange = vec2(50, 200);
uniform float _Cutoff;

out vec4 result;

void main()
{
    vec4 color = texture(_MainTex, place);
    if (color.a < _Cutoff)
        discard;
    color *= vec4(tint.rgb * tint.a, tint.a);
    color.rgb = mix(color.rgb, _FillColor.rgb * color.a, _FillColor.a);
    float fog = clamp((distance(_Eye, at) - _FogRange.x) / max(_FogRange.y - _FogRange.x, 1e-3), 0.0, 1.0) * _FogColor.a;
    result = vec4(mix(color.rgb, _FogColor.rgb * color.a, fog), color.a);
}
