namespace Zorv.Presentation;

/// <summary>Where she can be touched. She answers unless somebody blocks her or she is busy.</summary>
public sealed class SpineCharacterBodyTouch : Behaviour, ITouchHandler
{
    public SpineCharacter? SpineCharacter;

    protected override void OnCreate()
    {
        if (SpineCharacter == null)
            SpineCharacter = SceneObject.GetComponentInParent<SpineCharacter>();
    }

    void ITouchHandler.OnClick()
    {
        if (SpineCharacter != null && SpineCharacter.IsInteractive() && SpineCharacter.IsIdle(true))
            SpineCharacter.BodyTouch();
    }
}
