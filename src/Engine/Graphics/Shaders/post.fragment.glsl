#version 330
// The game's picture as it comes before the player: its glow, its colours, and smoother edges where nothing else has smoothed them.
in vec2 place, other, local;
in vec4 tint;

uniform sampler2D _MainTex, _BloomTex;
// Strength of the glow; 0 leaves the colours as they are.
uniform float _Glow;
// What hangs in the air where the light comes in.
uniform vec4 _Air;

out vec4 result;

float brightness(vec3 color)
{
    return dot(color, vec3(0.299, 0.587, 0.114));
}

#ifdef SMOOTH
// Blurs along edges, which are found by the brightness around a point.
vec3 smoothed(vec3 middle)
{
    vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0));
    float nw = brightness(texture(_MainTex, place + pixel * vec2(-0.5, 0.5)).rgb), ne = brightness(texture(_MainTex, place + pixel * vec2(0.5, 0.5)).rgb);
    float sw = brightness(texture(_MainTex, place + pixel * vec2(-0.5, -0.5)).rgb), se = brightness(texture(_MainTex, place + pixel * vec2(0.5, -0.5)).rgb);
    float here = brightness(middle);
    float low = min(here, min(min(nw, ne), min(sw, se))), high = max(here, max(max(nw, ne), max(sw, se)));
    if (high - low < max(0.05, high * 0.12))
        return middle;
    vec2 way = vec2((sw + se) - (nw + ne), (nw + sw) - (ne + se));
    float least = 1.0 / (min(abs(way.x), abs(way.y)) + max((nw + ne + sw + se) * 0.03, 0.008));
    way = clamp(way * least, -6.0, 6.0) * pixel;
    vec3 near = 0.5 * (texture(_MainTex, place - way / 6.0).rgb + texture(_MainTex, place + way / 6.0).rgb);
    vec3 wide = near * 0.5 + 0.25 * (texture(_MainTex, place - way * 0.5).rgb + texture(_MainTex, place + way * 0.5).rgb);
    float seen = brightness(wide);
    return seen < low || seen > high ? near : wide;
}
#endif

void main()
{
#ifdef EXACT
    // The target is as large as the picture: nothing lies between two pixels.
    vec4 color = texelFetch(_MainTex, ivec2(place * vec2(textureSize(_MainTex, 0))), 0);
#else
    vec4 color = texture(_MainTex, place);
#endif
#ifdef SMOOTH
    color.rgb = smoothed(color.rgb);
#endif
    if (_Glow > 0.0)
    {
        vec3 glow = texture(_BloomTex, place).rgb * _Glow;
        color.rgb = 1.0 - (1.0 - color.rgb) * (1.0 - min(glow, 1.0));
        // Brighter, with a little more contrast in the middle, fuller colours, and quieter corners.
        color.rgb = min(color.rgb * 1.05, 1.0);
        color.rgb = mix(color.rgb, color.rgb * color.rgb * (3.0 - 2.0 * color.rgb), 0.22);
        color.rgb = mix(vec3(brightness(color.rgb)), color.rgb, 1.12);
        vec2 off = place - 0.5;
        color.rgb *= 1.0 - dot(off, off) * 0.16;
        // At the upper left.
        float haze = clamp(off.y - off.x * 0.8 + 0.05, 0.0, 1.0);
        color.rgb += (1.0 - color.rgb) * _Air.rgb * haze;
    }
    result = color;
}
