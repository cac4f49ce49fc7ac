#version 330
// BRIGHT keeps what is bright, SMALLER and LARGER spread it; then it comes over the picture.
in vec2 place, other, local;
in vec4 tint;

uniform sampler2D _MainTex, _BloomTex;
uniform float _SampleScale, _Strength = 1.0;
uniform vec4 _Threshold, _Params, _Bloom_Settings, _Bloom_Color;

out vec4 result;

vec3 box(sampler2D picture, float scale)
{
    vec2 step = scale / vec2(textureSize(picture, 0));
    return (texture(picture, place + step * vec2(-1, -1)).rgb + texture(picture, place + step * vec2(1, -1)).rgb
        + texture(picture, place + step * vec2(-1, 1)).rgb + texture(picture, place + step * vec2(1, 1)).rgb) * 0.25;
}

void main()
{
#ifdef BRIGHT
    vec3 bright = min(box(_MainTex, 1.0), _Params.xxx);
    float most = max(bright.r, max(bright.g, bright.b));
    // A soft knee around the threshold.
    float soft = clamp(most - _Threshold.y, 0.0, _Threshold.z);
    soft = soft * soft * _Threshold.w;
    result = vec4(bright * (max(soft, most - _Threshold.x) / max(most, 1e-4)), 1);
#else
#ifdef SMALLER
    result = vec4(box(_MainTex, 1.0), 1);
#else
#ifdef LARGER
    result = vec4((box(_MainTex, _SampleScale * 0.5) + texture(_BloomTex, place).rgb) * _Strength, 1);
#else
    result = texture(_MainTex, place);
    result.rgb += box(_BloomTex, _Bloom_Settings.x * 0.5) * _Bloom_Settings.y * _Bloom_Color.rgb;
#endif
#endif
#endif
}
