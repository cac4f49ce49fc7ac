namespace Zorv.App;

/// <summary>
/// Where the program meets the game. Whatever can be opened by name is registered here: the first scene, and the screens and
/// scenes of `./play --shot`.
/// </summary>
public static class Entry
{
    public const string Title = "Belltide";
    public const string FirstScene = "First";

    /// <summary>Servers compare it with the newest one that they know.</summary>
    public const string Version = "1.0.0";

    /// <summary>A text's key: what the program around the game has to tell the player, once, on the title.</summary>
    public static string? Tidings { get; set; }

    private static readonly (int Layer, string Name)[] LayerNames =
    [
        (0, "Default"), (1, "TransparentFX"), (2, "Ignore Raycast"), (4, "Water"), (5, "UI"), (8, "LetterBox"), (9, "Unit"),
        (10, "Obstacle"), (11, "Projectile"),
        (12, "UIBackground"), (13, "UIAlwaysVisible"), (14, "Map"), (15, "ScenePPV"), (16, "3DUI Overlay"), (17, "3DUI"),
        (18, "CutSceneSpecial1"), (19, "ExSkillArea"),
        (20, "CafeBatchOutline"), (21, "HexaMap"), (22, "HexaGround"), (23, "HexaTile"), (24, "ExSkillCutScene"), (25, "PostProcessing"),
        (26, "InGameBackGround"), (27, "Showcase"),
    ];

    /// <summary>What can be played, and what can be drawn by name.</summary>
    public static void Register()
    {
        RegisterGame();
        ScreenShots.Register();
        PortraitShots.Register();
        StudentShots.Register();
        CraftShots.Register();
        TimeAttackSamples.Register();
        TeamOverlayShots.Register();
        StoryShots.Register();
        CafeShots.Register();
        ClubShots.Register();
        FigureShots.Register();
    }

    public static void RegisterGame()
    {
        ContentTypes.Add(typeof(Entry).Assembly);
        ContentTypes.Add(typeof(DataManager).Assembly);
        TemplateValues.Register(SpineSceneAnimationTrack.Parse);
        TemplateValues.Register(LogicEffectMaterialMapping.MaterialMapping.Parse);
        foreach (var (layer, name) in LayerNames)
            Layers.SetName(layer, name);
        Scenes.Register(FirstScene, static () =>
        {
            var first = new SceneObject(nameof(Persistent));
            first.AddComponent<Persistent>();
            new SceneObject(nameof(LocalNotificationManager), first.Transform).AddComponent<LocalNotificationManager>();
        });
        Scenes.Register(Persistent.EmptyScene, static () => { });
    }
}
