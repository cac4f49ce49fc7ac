namespace Zorv.Screens;

/// <summary>The student who led when something was lost, as a drawn portrait: sad, or brave when little was missing.</summary>
public sealed class UILostLeader : Behaviour
{
    /// <summary>Her face when all was lost.</summary>
    public const string Sad = "05";

    private const string Brave = "03";

    [Bind] public Widget Order = null!;

    private PortraitSpineCharacter? portrait;

    public void Show(long characterId, bool isBrave)
    {
        if (DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row))
            Show(row.SpineResourceName, isBrave);
        else
            Hide();
    }

    public void Show(string spine, bool isBrave)
    {
        Hide();
        var face = isBrave ? Brave : Sad;
        UIService.LoadPortraitSpineCharacterAsyncWithClip(spine, face, SceneObject, Order, loaded =>
        {
            // Somebody else may have been asked for meanwhile.
            Hide();
            portrait = loaded;
            if (loaded != null)
                loaded.ClipToPlayOnIdle = face;
        });
    }

    public void Hide()
    {
        if (portrait != null)
            Destroy(portrait.SceneObject);
        portrait = null;
    }
}
