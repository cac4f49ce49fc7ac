namespace Zorv.Presentation;

public static class BoardPiece
{
    /// <summary>Leaves the figure alone, without all that she needs to fight.</summary>
    public static SceneObject TurnIntoPiece(this CharacterVisual character)
    {
        var figure = character.SceneObject;
        Component.DestroyNow(character);
        foreach (var part in figure.GetComponentsInChildren<Behaviour>(includeInactive: true))
            if (part is ZorvAimIK or ZorvLookIK or ZorvRotateBodyIK or ViewerGlance or EntityAudioController)
                part.Enabled = false;
        return figure;
    }
}
