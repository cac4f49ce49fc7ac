#version 330
// Halves a picture: each point mixes those around it. _Part is left, bottom, width and height of what is taken, as shares.
in vec2 place, other, local;
in vec4 tint;

uniform sampler2D _MainTex;
uniform vec4 _Part = vec4(0, 0, 1, 1);

out vec4 result;

void main()
{
    vec2 at = _Part.xy + place * _Part.zw;
    vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0));
    // Samples lie on corners, so that each one is the mean of four pixels.
    result = texture(_MainTex, at) * 0.5 + (texture(_MainTex, at + pixel * vec2(-1, -1)) + texture(_MainTex, at + pixel * vec2(1, -1))
        + texture(_MainTex, at + pixel * vec2(-1, 1)) + texture(_MainTex, at + pixel * vec2(1, 1))) * 0.125;
}
