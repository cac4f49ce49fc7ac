uniform vec3 _Eye;
uniform vec4 _FogColor;
uniform vec2 _FogRange = vec2(50, 200);

float fogAt(vec3 at)
{
    return clamp((distance(_Eye, at) - _FogRange.x) / max(_FogRange.y - _FogRange.x, 1e-3), 0.0, 1.0) * _FogColor.a;
}
