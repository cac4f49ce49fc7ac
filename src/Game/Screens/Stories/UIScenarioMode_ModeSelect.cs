/*
 * Holds the screens that lead into the kinds of stories, and the pictures and red dots around
 * them. The mode screen opens the volume list of a chosen type, or the replay screen, whose
 * buttons open the volume list for one kind of replay. StoryPictures builds the file names of
 * covers and loads them without blocking. The two red dot behaviours look up their state when they
 * are enabled, so a dot changes when its object is shown again.
 */
namespace Zorv.Screens;

/// <summary>The kinds of stories.</summary>
public sealed class UIScenarioMode_ModeSelect : UIBase
{
    public void OpenMain() => Open(ScenarioModeTypes.Main);

    public void OpenSub() => Open(ScenarioModeTypes.Sub);

    public void OpenMini() => Open(ScenarioModeTypes.Mini);

    public void OpenReplay() => UIManager.Instance.OpenAsync<UIScenarioMode_ReplaySelect>();

    private static void Open(ScenarioModeTypes type) => new ScenarioVolumeUIOpener(type, ScenarioModeReplayTypes.None).OpenUI();

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Inactive buttons are checked too, so one that is hidden at this moment can be changed by
        // the check.
        foreach (var controller in GetComponentsInChildren<OpenConditionButtonController>(includeInactive: true))
            controller.Check(true);
    }
}

/// <summary>What was seen once, to be seen again.</summary>
public sealed class UIScenarioMode_ReplaySelect : UIBase
{
    [Bind] public List<UIScenarioMode_ReplaySelectButton> modeButtons = [];

    public override System.Collections.IEnumerator Co_Loading()
    {
        SetData();
        yield return base.Co_Loading();
    }

    /// <summary>Stories of single students take a place only once one was seen.</summary>
    public void SetData()
    {
        // Both lists have three entries, as Zip stops at the shorter side and would leave a button
        // without data. None fills the free place and hides its button.
        ScenarioModeReplayTypes[] types = ZorvAccount.Instance.ScenarioHistory.AnyGroupHistoryDBs(ScenarioContentType.Favor)
            ? [ScenarioModeReplayTypes.Favor, ScenarioModeReplayTypes.Work, ScenarioModeReplayTypes.Event]
            : [ScenarioModeReplayTypes.Work, ScenarioModeReplayTypes.Event, ScenarioModeReplayTypes.None];
        foreach (var (button, type) in modeButtons.Zip(types))
            button.SetData(type);
    }
}

public sealed class UIScenarioMode_ReplaySelectButton : Behaviour
{
    [Bind] public SceneObject open = null!;
    [Bind] public SceneObject comming = null!;
    [Bind] public SceneObject empty = null!;
    [Bind] public Label title = null!;
    [Bind] public Label subTitle = null!;
    [Bind] public Picture texture = null!;

    public ScenarioModeReplayTypes Type { get; private set; }

    public void SetData(ScenarioModeReplayTypes type)
    {
        Type = type;
        // None and other values count as unknown, which hides the button and empties its texts.
        var isKnown = type is ScenarioModeReplayTypes.Event or ScenarioModeReplayTypes.Favor or ScenarioModeReplayTypes.Work;
        // Favor and Work are open whenever they are known. Event also needs a seen event story;
        // without one, comming goes on and the picture is Replay_Event_Comingsoon.
        var isOpen = isKnown && (type != ScenarioModeReplayTypes.Event
            || ZorvAccount.Instance.ScenarioHistory.AnyGroupHistoryDBs(ScenarioContentType.EventContent));
        open.SetActive(isOpen);
        comming.SetActive(isKnown && !isOpen);
        empty.SetActive(!isKnown);
        SceneObject.SetActive(isKnown);
        texture.SceneObject.SetActive(isKnown);
        (title.Text, subTitle.Text) = isKnown ? (ScreenLooks.Localize($"Replay_{type}_Title"), ScreenLooks.Localize($"Replay_{type}_Text"))
            : ("", "");
        if (isKnown)
            StoryPictures.Set(texture, $"Replay_{type}{(isOpen ? "" : "_Comingsoon")}");
    }

    public void OnClick()
    {
        // The state of the open object, set by SetData, is what allows the click, so hiding it
        // elsewhere would also disable the button.
        if (open.ActiveSelf)
            new ScenarioVolumeUIOpener(ScenarioModeTypes.Replay, Type).OpenUI();
    }
}

/// <summary>Covers of volumes and chapters.</summary>
internal static class StoryPictures
{
    private const string Folder = "UIs/03_Scenario/05_Mode/";

    public static void Set(Picture picture, string name) => SetFile(picture, Folder + name);

    /// <summary>
    /// For Main, volume 2 and chapter 3, the name ends in Main_Chapter_2_3_Place. The folder is
    /// included already, so it belongs in SetFile; Set would add the folder twice.
    /// </summary>
    public static string PlaceOf(ScenarioModeTypes type, long volumeId, long chapterId) =>
        $"{Folder}{type}_Chapter_{volumeId}_{chapterId}_Place";

    public static void SetEvent(Picture picture, long eventContentId) =>
        SetFile(picture, $"UIs/03_Scenario/06_Event/Event_Image_{eventContentId}");

    /// <summary>The picture's own name tells which one is wanted: cards are used again, and an old one's may come late.</summary>
    public static void SetFile(Picture picture, string file)
    {
        picture.Name = file;
        // Empties the picture until the new texture comes, so a reused card doesn't show the old
        // cover meanwhile.
        picture.Texture = null;
        ResourceService.LoadAsync<Texture>(file, texture =>
        {
            // The picture may be gone when the load ends, so it is checked before its name is
            // read.
            if (picture != null && picture.Name == file)
                picture.Texture = texture;
        });
    }
}

/// <summary>The same for all kinds together.</summary>
public sealed class UIScenarioModeReddot : Behaviour
{
    [Bind] public Sprite redDot = null!;

    /// <summary>
    /// The data check comes first and cuts the second call off, since this can be enabled before
    /// the story data is there. The dot is then hidden.
    /// </summary>
    protected override void OnEnable() =>
        redDot.SceneObject.SetActive(DataManager.Has<ScenarioModeData>() && RedDotService.ShowStoryYellowDot());
}

/// <summary>A dot where a story waits that can be watched and was not yet.</summary>
public sealed class UIScenarioModeTypeReddot : Behaviour
{
    [Bind] public Sprite redDot = null!;
    [Authored] public ScenarioModeTypes modeType;

    /// <summary>
    /// Looks for new stories of modeType alone, with the same check for data before it.
    /// </summary>
    protected override void OnEnable() =>
        redDot.SceneObject.SetActive(DataManager.Has<ScenarioModeData>() && RedDotService.AnyNewStory(modeType));
}
