#version 330
// Copies a picture; blurs it along _Blur (in shares of its size), which takes one pass across and one down.
in vec2 place, other, local;
in vec4 tint;

uniform sampler2D _MainTex;
uniform vec2 _Blur;

out vec4 result;

void main()
{
    vec4 color = texture(_MainTex, place);
    if (_Blur != vec2(0))
    {
        // Two neighbours a sample: the filter mixes them.
        color *= 0.227027;
        color += (texture(_MainTex, place + _Blur * 1.384615) + texture(_MainTex, place - _Blur * 1.384615)) * 0.316216;
        color += (texture(_MainTex, place + _Blur * 3.230769) + texture(_MainTex, place - _Blur * 3.230769)) * 0.070270;
    }
    result = color * tint;
}
