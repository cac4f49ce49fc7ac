#version 330
in vec2 place;
in vec3 facing, at;
in vec4 tint;

uniform sampler2D _MainTex;
uniform vec3 _Eye;
uniform vec4 _FogColor, _FillColor;
uniform vec2 _FogRange = vec2(50, 200);
uniform float _Cutoff, _Gray;
// The share of its points that is left out, in an even pattern.
uniform float _Dither;

out vec4 result;

#include glitch

#ifdef TOON
uniform vec3 _LightDirection = vec3(-0.433, 0.736, 0.520), _LightColor = vec3(1), _ShadeColor = vec3(0.8, 0.76, 0.88);
uniform vec3 _AmbientSky = vec3(1), _AmbientSide = vec3(1), _AmbientGround = vec3(1);
uniform vec3 _OutlineColor = vec3(0.42, 0.36, 0.5);
// Towards the light that figures have of their own; 0 leaves them to the sun.
uniform vec3 _ZorvCharLightDir;
uniform float _IsOutline, _Rim;

// Two steps of light; outlines take a darker colour of what they surround.
vec3 light(vec4 color)
{
    vec3 way = normalize(facing);
    vec3 around = way.y > 0.0 ? mix(_AmbientSide, _AmbientSky, way.y) : mix(_AmbientSide, _AmbientGround, -way.y);
    if (_IsOutline > 0.5)
        return color.rgb * _OutlineColor;
    vec3 sun = dot(_ZorvCharLightDir, _ZorvCharLightDir) > 0.0 ? _ZorvCharLightDir : _LightDirection;
    float lit = smoothstep(0.02, 0.07, dot(way, sun));
    float edge = 1.0 - max(dot(way, normalize(_Eye - at)), 0.0);
    // What comes from all around colours the shade only: the sun outshines it.
    color.rgb *= mix(_ShadeColor * around, _LightColor, lit);
    return color.rgb + _Rim * lit * smoothstep(0.6, 0.7, edge) * color.a;
}
#endif

const float Pattern[16] = float[](0.03, 0.53, 0.16, 0.66, 0.78, 0.28, 0.91, 0.41, 0.22, 0.72, 0.09, 0.59, 0.97, 0.47, 0.84, 0.34);

void main()
{
    if (_Dither > 0.0 && Pattern[int(gl_FragCoord.x) % 4 + int(gl_FragCoord.y) % 4 * 4] < _Dither)
        discard;
    vec4 color = picture(place);
    if (color.a < _Cutoff)
        discard;
    color *= vec4(tint.rgb * tint.a, tint.a);
#ifdef TOON
    color.rgb = light(color);
#endif
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), _Gray);
    color.rgb = mix(color.rgb, _FillColor.rgb * color.a, _FillColor.a);
    float fog = clamp((distance(_Eye, at) - _FogRange.x) / max(_FogRange.y - _FogRange.x, 1e-3), 0.0, 1.0) * _FogColor.a;
    result = vec4(mix(color.rgb, _FogColor.rgb * color.a, fog), color.a);
}
