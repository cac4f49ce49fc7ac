#version 330
in vec2 place;
in vec3 facing, at;
in vec4 tint;
#ifdef STILL
in vec3 shade, spot;
in vec2 sunAndFog;
#endif

uniform sampler2D _MainTex;
uniform vec4 _FillColor;
#include fog
uniform float _Cutoff, _Gray;
// The share of its points that is left out, in an even pattern.
uniform float _Dither;
// A switch: every other pair of rows is left out.
uniform float _DITHER_HORIZONTAL_LINES;

out vec4 result;

#include glitch

#ifdef MOUTH
// The piece of the picture around the mouth shows another piece, found from its corner on by scale and place.
uniform vec4 _MouthTileTex_ST = vec4(1, 1, 0.1875, 0.375);
const vec4 Mouth = vec4(0.1875, 0.375, 0.125, 0.125);
// Closed eyes: the rows around them show those of a piece below instead, 1 at the left, 2 at the right.
uniform float _Lids;
const float EyesTop = 0.15625, EyesHeight = 0.25, Below = 0.5;

vec4 face(vec2 at)
{
    vec2 inside = at - Mouth.xy;
    // Its rim stays as it is: there other pieces would shine through. The leap is none for the picture's sharpness.
    bool isMouth = min(inside.x, Mouth.z - inside.x) > 0.01 && inside.y > 0.0125 && inside.y < Mouth.w;
    vec2 shown = isMouth ? inside * _MouthTileTex_ST.xy + _MouthTileTex_ST.zw : at;
    if (_Lids > 0.5 && !isMouth && at.x < 0.5 && at.y > EyesTop + 0.002 && at.y < EyesTop + EyesHeight - 0.002)
        shown = at + vec2(_Lids > 1.5 ? 0.5 : 0.0, Below - EyesTop);
    return textureGrad(_MainTex, shown, dFdx(at), dFdy(at));
}
#endif

#ifdef TOON
#include light
uniform vec3 _OutlineColor = vec3(0.42, 0.36, 0.5);
// Towards the light that figures have of their own; 0 leaves them to the sun.
uniform vec3 _ZorvCharLightDir;
// Figures have a light of their own; `Lighting` makes it of the place's.
uniform vec3 _FigureLight = vec3(1), _FigureShade = vec3(0.62, 0.58, 0.7), _FigureRim = vec3(0.24);
#ifdef WAVES
// The picture's light plays over itself; _Drift goes from 0 to 1 and begins anew.
uniform float _Drift;
#endif

uniform sampler2DShadow _ShadowMap;

// 1 in the sun, 0 behind something.
float sunshine(vec3 spot)
{
    vec2 room = 0.5 - abs(spot.xy - 0.5);
#ifdef QUICK
    float lit = texture(_ShadowMap, spot);
#else
    if (_ShadowSettings.x <= 0.0 || min(room.x, room.y) <= 0.0 || spot.z >= 1.0 - _ShadowSettings.w)
        return 1.0;
    float wide = _ShadowSettings.y * 1.1;
    float lit = texture(_ShadowMap, spot + vec3(wide, wide * 0.4, 0)) + texture(_ShadowMap, spot + vec3(-wide, -wide * 0.4, 0));
    lit += texture(_ShadowMap, spot + vec3(-wide * 0.4, wide, 0)) + texture(_ShadowMap, spot + vec3(wide * 0.4, -wide, 0));
    lit /= 4.0;
#endif
    // They end softly where the picture does.
    return mix(1.0, lit, clamp(min(room.x, room.y) * 12.0, 0.0, 1.0) * _ShadowSettings.x);
}

#ifdef LINE
// A darker colour of what they surround.
vec3 light(vec4 color)
{
    return color.rgb * _OutlineColor;
}
#else
#ifdef STILL
vec3 light(vec4 color)
{
    return color.rgb * mix(shade, _LightColor, min(smoothstep(0.02, 0.07, sunAndFog.x), sunshine(spot)));
}
#else
// In two steps.
vec3 light(vec4 color)
{
    vec3 way = normalize(facing), shade = shadeOf(way), sun = _LightDirection, shine = _LightColor;
#ifdef BONES
    if (dot(_ZorvCharLightDir, _ZorvCharLightDir) > 0.0)
        sun = _ZorvCharLightDir;
    shine = _FigureLight;
    shade = max(shade, _FigureShade);
#endif
    float lit = smoothstep(0.02, 0.07, dot(way, sun));
#ifdef MOUTH
    // The left half of the picture, above her eyelids, is her face: it lies in the light, whichever way she looks.
    if (place.x < 0.5 && place.y < Below)
        lit = 1.0;
#endif
    color.rgb *= mix(shade, shine, min(lit, sunshine(spotOf(at, way))));
#ifdef BONES
    // Figures are darker from below, and the sky lights their edges. The interface is seen from straight ahead.
    float edge = 1.0 - max(dot(way, dot(_Eye, _Eye) > 0.0 ? normalize(_Eye - at) : vec3(0, 0, -1)), 0.0);
    color.rgb *= mix(vec3(0.86, 0.84, 0.93), vec3(1), clamp(way.y * 0.7 + 0.75, 0.0, 1.0));
    color.rgb += _FigureRim * smoothstep(0.68, 0.8, edge) * clamp(way.y * 0.6 + 0.55, 0.0, 1.0) * color.a;
#endif
    return color.rgb;
}
#endif
#endif
#endif

#ifdef EXTRAS
const float Pattern[16] = float[](0.03, 0.53, 0.16, 0.66, 0.78, 0.28, 0.91, 0.41, 0.22, 0.72, 0.09, 0.59, 0.97, 0.47, 0.84, 0.34);

bool isLeftOut()
{
    ivec2 pixel = ivec2(gl_FragCoord.xy) % 4;
    return _DITHER_HORIZONTAL_LINES > 0.5 && pixel.y < 2 || _Dither > 0.0 && Pattern[pixel.x + pixel.y * 4] < _Dither;
}
#endif

#ifdef DEPTH
void main()
{
#ifdef EXTRAS
    if (isLeftOut() || _Cutoff > 0.0 && picture(place).a < _Cutoff)
        discard;
#endif
}
#else
void main()
{
#ifdef MOUTH
    vec4 color = face(place);
#else
    vec4 color = picture(place);
#endif
#ifdef EXTRAS
    if (isLeftOut() || color.a < _Cutoff)
        discard;
#endif
    color *= vec4(tint.rgb * tint.a, tint.a);
#ifdef TOON
#ifdef WAVES
    color.rgb = mix(color.rgb, max(color.rgb, picture(place.yx + vec2(0.37 - _Drift, 0.61 + _Drift)).rgb * tint.rgb), 0.6);
#endif
    color.rgb = light(color);
#endif
#ifdef EXTRAS
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), _Gray);
    color.rgb = mix(color.rgb, _FillColor.rgb * color.a, _FillColor.a);
#endif
#ifdef STILL
    float fog = sunAndFog.y;
#else
    float fog = fogAt(at);
#endif
    result = vec4(mix(color.rgb, _FogColor.rgb * color.a, fog), color.a);
}
#endif
