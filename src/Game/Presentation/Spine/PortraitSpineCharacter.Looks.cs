namespace Zorv.Presentation;

public sealed partial class PortraitSpineCharacter
{
    private void EndFade()
    {
    }
}
