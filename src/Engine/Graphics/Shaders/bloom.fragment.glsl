#version 330
// _Pass: 0 copy, 1 keep what is bright, 2 smaller, 3 larger, 4 over the picture.
in vec2 place, other, local;
in vec4 tint;

uniform sampler2D _MainTex, _BloomTex;
uniform float _Pass, _SampleScale;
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
    int pass = int(_Pass + 0.5);
    vec4 color = texture(_MainTex, place);
    if (pass == 1)
    {
        vec3 bright = min(box(_MainTex, 1.0), _Params.xxx);
        float most = max(bright.r, max(bright.g, bright.b));
        // A soft knee around the threshold.
        float soft = clamp(most - _Threshold.y, 0.0, _Threshold.z);
        soft = soft * soft * _Threshold.w;
        color.rgb = bright * (max(soft, most - _Threshold.x) / max(most, 1e-4));
    }
    else if (pass == 2)
        color.rgb = box(_MainTex, 1.0);
    else if (pass == 3)
        color.rgb = box(_MainTex, _SampleScale * 0.5) + texture(_BloomTex, place).rgb;
    else if (pass == 4)
        color.rgb += box(_BloomTex, _Bloom_Settings.x * 0.5) * _Bloom_Settings.y * _Bloom_Color.rgb;
    result = vec4(color.rgb, pass == 0 || pass == 4 ? color.a : 1.0);
}
