uniform vec3 _LightDirection = vec3(-0.433, 0.736, 0.520), _LightColor = vec3(1), _ShadeColor = vec3(0.8, 0.76, 0.88);
uniform vec3 _AmbientSky = vec3(1), _AmbientSide = vec3(1), _AmbientGround = vec3(1);

// What the sun sees first, and how a point of the world is found there: x across, y up, z away from the sun.
uniform vec4 _ShadowAcross, _ShadowUp, _ShadowAlong;
// Whether there are shadows, a pixel's share of the picture, its size in the world, and how much nearer a point counts.
uniform vec4 _ShadowSettings;

// What comes from all around colours the shade only: the sun outshines it.
vec3 shadeOf(vec3 way)
{
    return _ShadeColor * (way.y > 0.0 ? mix(_AmbientSide, _AmbientSky, way.y) : mix(_AmbientSide, _AmbientGround, -way.y));
}

vec3 spotOf(vec3 at, vec3 way)
{
    // Figures don't darken themselves: a face stays clean, but a roof shades her whole.
#ifdef BONES
    vec4 from = vec4(at + _LightDirection * 0.9, 1);
#else
    vec4 from = vec4(at + way * (_ShadowSettings.z * 1.6 + 0.008), 1);
#endif
    return vec3(dot(_ShadowAcross, from), dot(_ShadowUp, from), dot(_ShadowAlong, from) - _ShadowSettings.w);
}
