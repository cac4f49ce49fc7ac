// The main picture; in a glitch its rows slip sideways in bands and its colours part.
#ifdef GLITCH
uniform float _PlayTime, _GlitchIntensity;

float noise(float seed)
{
    return fract(sin(seed * 12.9898) * 43758.5453);
}

vec4 picture(vec2 at)
{
    float beat = floor(_PlayTime * 20.0);
    float band = noise(floor(at.y * mix(6.0, 40.0, noise(beat))) + beat * 0.37);
    float slip = band > 0.6 ? (band - 0.8) * 0.5 * _GlitchIntensity : 0.0;
    vec2 apart = vec2(0.02 * mix(0.4, 1.0, noise(beat + 0.5)) * _GlitchIntensity, 0);
    at.x += slip;
    vec4 middle = texture(_MainTex, at);
    return vec4(texture(_MainTex, at + apart).r, middle.g, texture(_MainTex, at - apart).b, middle.a);
}
#else
#ifdef BLANK
vec4 picture(vec2 at)
{
    return vec4(1);
}
#else
vec4 picture(vec2 at)
{
    return texture(_MainTex, at);
}
#endif
#endif
