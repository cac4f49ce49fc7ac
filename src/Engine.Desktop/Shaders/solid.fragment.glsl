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

#include glitch

#ifdef TOON
uniform vec3 _LightDirection = vec3(-0.433, 0.736, 0.520), _LightColor = vec3(1), _ShadeColor = vec3(0.8, 0.76, 0.88);
uniform vec3 _AmbientSky = vec3(1), _AmbientSide = vec3(1), _AmbientGround = vec3(1);
uniform vec3 _OutlineColor = vec3(0.42, 0.36, 0.5);
uniform float _IsOutline, _Rim;

// Two steps of light; outlines take a darker colour of what they surround.
vec3 light(vec4 color)
{
    vec3 way = normalize(facing);
    if (_IsOutline > 0.5)
        color.rgb *= _OutlineColor;
    else
    {
        float lit = smoothstep(0.02, 0.07, dot(way, _LightDirection));
        float edge = 1.0 - max(dot(way, normalize(_Eye - at)), 0.0);
        color.rgb *= mix(_ShadeColor, _LightColor, lit);
        color.rgb += _Rim * lit * smoothstep(0.6, 0.7, edge) * color.a;
    }
    return color.rgb * (way.y > 0.0 ? mix(_AmbientSide, _AmbientSky, way.y) : mix(_AmbientSide, _AmbientGround, -way.y));
}
#endif

void main()
{
    vec4 color = picture(place);
    if (color.a < _Cutoff)
        discard;
    color *= vec4(tint.rgb * tint.a, tint.a);
#ifdef TOON
    color.rgb = light(color);
#endif
    color.rgb = mix(color.rgb, _FillColor.rgb * color.a, _FillColor.a);
    float fog = clamp((distance(_Eye, at) - _FogRange.x) / max(_FogRange.y - _FogRange.x, 1e-3), 0.0, 1.0) * _FogColor.a;
    result = vec4(mix(color.rgb, _FogColor.rgb * color.a, fog), color.a);
}
