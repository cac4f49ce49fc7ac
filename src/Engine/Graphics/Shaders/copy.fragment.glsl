#version 330
in vec2 place, other, local;
in vec4 tint;

uniform sampler2D _MainTex;

out vec4 result;

void main()
{
    result = texture(_MainTex, place) * tint;
}
