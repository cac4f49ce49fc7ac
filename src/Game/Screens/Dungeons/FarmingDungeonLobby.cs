/*
 * Draws the lobby from which a player picks a dungeon place: a shared base screen, one subclass
 * for week dungeons and chases, and one for school lessons. The subclasses supply the content,
 * ticket and reward target, from which the base fills the title, the place units, the ticket count
 * and the event banner. A unit holds the data of one place and passes its click up to the lobby,
 * which checks the opening again before the subclass opens its stage screen. UIWeekDungeonLobby is
 * to be given its type through Initialize before it opens, as that type decides what is drawn.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The places of one kind of dungeon, and which of them are open today.</summary>
public abstract class FarmingDungeonLobby : UIBase
{
    [Bind] public UIFarmingDungeonLocationUnit[] locationUnits = [];
    [Bind] public Label lobbyTitle = null!, ticketCountLabel = null!, rewardEventDescription = null!;
    [Bind] public SceneObject ticketRoot = null!, rewardEventDisplay = null!;
    [Bind] public SpineChatDialogContainer spineChatDialogContainer = null!;

    public override List<string>? needStackUIs => [nameof(UILobby), nameof(UIWork)];

    protected abstract ContentType Content { get; }

    protected abstract EventTargetType RewardTarget { get; }

    /// <summary>Invalid where every place has tickets of its own.</summary>
    protected abstract CurrencyTypes Ticket { get; }

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<EventRewardIncreaseResponseMessage>(_ => ShowRewardIncrease());
        this.Hear<CurrencyUpdateMessage>(_ => ShowTickets());
    }

    public override IEnumerator Co_Loading()
    {
        // The character is set up before the base loading runs, yet OnOpened and OnClickUnit still
        // allow for SpineCharacter being null.
        yield return new Answer(spineChatDialogContainer.InitSpine);
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // OnClickUnit mutes the voice on the way to the stages, so coming back has to unmute it
        // here.
        if (spineChatDialogContainer.SpineCharacter != null)
            spineChatDialogContainer.SpineCharacter.MuteVoice = false;
        ShowLocations();
        ShowTickets();
        // The banner is drawn at once from what is already known. The request below brings fresh
        // news, and the listener set in OnCreate draws it again.
        ShowRewardIncrease();
        NetworkTaskManager.Send<EventRewardIncreaseNetworkTask>();
    }

    protected void ShowLocations()
    {
        lobbyTitle.Text = ScreenLooks.Localize($"UI_DungeonLobby_{Content}");
        var locations = DataManager.Need<FarmingDungeonData>().FindFarmingDungeonLocationManageExcelDataByContentType(Content)
            .OrderBy(static location => location.Order).ToList();
        // The number of units is fixed by the layout. With five units and three locations, units 0
        // to 2 are filled and 3 and 4 are hidden; with seven locations, the first five by Order
        // appear.
        for (var i = 0; i < locationUnits.Length; i++)
        {
            locationUnits[i].SceneObject.SetActive(i < locations.Count);
            if (i < locations.Count)
                locationUnits[i].SetData(locations[i]);
        }
    }

    private void ShowTickets()
    {
        // A subclass that returns Invalid hides the whole ticket area, and the label then keeps
        // its old text unseen.
        ticketRoot.SetActive(Ticket != CurrencyTypes.Invalid);
        if (Ticket != CurrencyTypes.Invalid)
            ticketCountLabel.Text = DataManager.Need<CurrencyData>().GetCurrencyCurrencyOverDayMax(Ticket);
    }

    private void ShowRewardIncrease()
    {
        DungeonNews.Show(rewardEventDisplay, rewardEventDescription, RewardTarget);
        // The units copy the state that DungeonNews.Show has just given the lobby's own banner, so
        // this loop must come after that call.
        foreach (var place in locationUnits)
            place.rewardEventDisplay.SetActive(rewardEventDisplay.ActiveSelf);
    }

    /// <summary>Places that have opened since the last visit lose their locks.</summary>
    protected void ShowOpened()
    {
        // Surplus units were hidden by ShowLocations and given no place, so they are skipped.
        // ShowLocations must therefore have run first, which base.OnOpened sees to.
        foreach (var place in locationUnits.Where(static place => place.SceneObject.ActiveInHierarchy))
            place.CheckOpenCondition();
    }

    /// <summary>An account's first visit opens them by itself, once the locks have fallen.</summary>
    protected void ShowPagesOnce(InformationGroupOpen pages)
    {
        var shown = ClientSaveDataRepository.Instance.Get<InfomationGroupCheckSaveData>();
        if (shown.GroupIds!.Contains(pages.GroupId))
            return;
        // The group is saved as seen before the routine starts. A second call during the wait then
        // returns early, and pages that are cut off before they open do not open by themselves
        // again.
        shown.GroupIds.Add(pages.GroupId);
        shown.Save();
        StartRoutine(CoShowPages(pages));
    }

    private IEnumerator CoShowPages(InformationGroupOpen pages)
    {
        // The hold is disposed when the iterator ends, after pages.OnClick has run, so it covers
        // the whole wait for the locks.
        using var hold = InputProtecter.Hold(InputLayer.Temp1);
        while (Array.Exists(locationUnits, static place => place.IsUnlocking))
            yield return null;
        pages.OnClick();
    }

    /// <summary>A lobby that was left open over the change of the day still offers what has closed.</summary>
    public void OnClickUnit(UIFarmingDungeonLocationUnit unit)
    {
        // The unit's collider was set when the place was last drawn, while IsOpenNow asks the
        // server clock at the click, so the two can disagree. ShowLocations is handed over to
        // redraw the places.
        if (!unit.IsOpenNow)
        {
            DungeonNews.TellDayChanged(ShowLocations);
            return;
        }
        if (spineChatDialogContainer.SpineCharacter != null)
            spineChatDialogContainer.SpineCharacter.MuteVoice = true;
        OpenStages(unit);
    }

    protected abstract void OpenStages(UIFarmingDungeonLocationUnit unit);
}

/// <summary>Chases and daily missions: each is open on some days of the week.</summary>
public sealed class UIWeekDungeonLobby : FarmingDungeonLobby
{
    [Bind] public ZorvButton groupBuffPopupButton = null!;
    [Bind] public InformationGroupOpen chaserInfoButton = null!;

    /// <summary>
    /// Content, RewardTarget and Ticket are worked out from this on each read, so a new value shows
    /// only once the screen is drawn again.
    /// </summary>
    public ContentType Type { get; private set; } = ContentType.WeekDungeon;

    protected override ContentType Content => Type;

    protected override EventTargetType RewardTarget => Type == ContentType.Chaser ? EventTargetType.Chaser : EventTargetType.WeekDungeon;

    protected override CurrencyTypes Ticket => Type == ContentType.Chaser ? CurrencyTypes.ChaserTotalTicket : CurrencyTypes.Invalid;

    protected override void OnCreate()
    {
        base.OnCreate();
        groupBuffPopupButton.onClick.Add(static () =>
            UIManager.Instance.OpenAsync<UIGroupBuffPopup>(static popup => popup.SetWeekDegeonTab(WeekDungeonType.ChaserA)));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        Utility.SetActive(groupBuffPopupButton, Type == ContentType.Chaser);
        Utility.SetActive(chaserInfoButton, Type == ContentType.Chaser);
        // The scenario key follows the type, for example Chaser_Enter. Explain is passed for both
        // callbacks, so the locks and the tutorial check hang on either of them.
        ShowContentScenarioOnOpen($"{Type}_Enter", spineChatDialogContainer, Explain, Explain);
    }

    private void Explain()
    {
        // The locks are checked first, because the info pages wait on IsUnlocking and would not
        // wait for an unlocking that had yet to begin.
        ShowOpened();
        var tutorials = TaskManager.Instance.GetOrAddTask<TutorialTask>();
        tutorials.CallCheckTutorial(nameof(UIWeekDungeonLobby));
        // With no tutorial running after the check, the end callback is invoked by hand, so
        // ExplainChases is still reached.
        if (!tutorials.IsTutorialState)
            tutorials.InvokeTutorialEndCallback();
    }

    private void ExplainChases()
    {
        if (Type == ContentType.Chaser)
            ShowPagesOnce(chaserInfoButton);
    }

    /// <summary>One screen for both contents; it is told before it is shown.</summary>
    public void Initialize(ContentType type)
    {
        Type = type;
        var tutorials = TaskManager.Instance.GetOrAddTask<TutorialTask>();
        tutorials.WeekDungeonType = type;
        // The callback is kept on the shared tutorial task, so each call replaces the one before.
        // ExplainChases reads Type when it runs, not when it is registered.
        tutorials.TutorialEndCallback = ExplainChases;
    }

    protected override void OpenStages(UIFarmingDungeonLocationUnit unit) =>
        UIManager.Instance.OpenAsync<UIWeekDungeonStageSelect>(screen => screen.SetData([unit.WeekDungeon]));

    public override void Sample()
    {
        SampleAccount.Fill();
        Initialize(ContentType.Chaser);
        var closed = Array.Find([WeekDungeonType.ChaserA, WeekDungeonType.ChaserB, WeekDungeonType.ChaserC],
            static type => !DataManager.Need<WeekDungeonData>().IsOpen(ServerClock.Now, type));
        // One stage of the first chase that is closed now is added as an additional stage. IsExtra
        // asks this same task, so the picture can show an extra place.
        TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().AddAdditionalStages(
            [.. DataManager.Need<WeekDungeonData>().FindDungeons(closed).Take(1).Select(static row => row.StageId)]);
        // Marking the pages as seen keeps ShowPagesOnce from opening them over the picture.
        ClientSaveDataRepository.Instance.Get<InfomationGroupCheckSaveData>().GroupIds!.Add(chaserInfoButton.GroupId);
    }
}

/// <summary>Lessons of the schools, open all week.</summary>
public sealed class UISchoolDungeonLobby : FarmingDungeonLobby
{
    [Bind] public InformationGroupOpen infoButton = null!;

    protected override ContentType Content => ContentType.SchoolDungeon;

    protected override EventTargetType RewardTarget => EventTargetType.SchoolDungeon;

    protected override CurrencyTypes Ticket => CurrencyTypes.SchoolDungeonTotalTicket;

    protected override void OpenStages(UIFarmingDungeonLocationUnit unit) =>
        UIManager.Instance.OpenAsync<UISchoolDungeonStageSelect>(screen => screen.SetData(unit.SchoolDungeon));

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        spineChatDialogContainer.OnOpened();
        // The locks are checked before the pages are asked for, since CoShowPages waits only for
        // places that are already unlocking.
        ShowOpened();
        ShowPagesOnce(infoButton);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        ClientSaveDataRepository.Instance.Get<InfomationGroupCheckSaveData>().GroupIds!.Add(infoButton.GroupId);
    }
}

/// <summary>A place in the lobby of a kind of dungeon.</summary>
public sealed class UIFarmingDungeonLocationUnit : Behaviour
{
    [Bind] public Picture bgTexture = null!;
    [Bind] public Label locationTitleLabel = null!, locationInfoLabel = null!;
    [Bind(Optional = true)] public Label? openDaysLabel;
    [Bind] public SceneObject disableDisplay = null!, rewardEventDisplay = null!, extraDisplay = null!;
    [Bind] public ZorvButton button = null!;

    private OpenConditionButtonController? openConditionController;

    /// <summary>
    /// Looked up on first use and then kept. The component must sit on the same object as the unit.
    /// </summary>
    private OpenConditionButtonController Lock => openConditionController ??= GetComponent<OpenConditionButtonController>()!;

    public long? LocationId { get; private set; }

    public WeekDungeonType WeekDungeon { get; private set; }

    public SchoolDungeonType SchoolDungeon { get; private set; } = SchoolDungeonType.None;

    /// <summary>
    /// The test for None comes first, so a school place never asks the week dungeon task.
    /// </summary>
    private bool IsExtra => WeekDungeon != WeekDungeonType.None
        && TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().IsOnlyAdditional(WeekDungeon);

    /// <summary>
    /// A WeekDungeon other than None marks a week place, and SchoolDungeon is then ignored. An
    /// additional stage opens such a place on a closed day too, as IsExtra is asked before the
    /// calendar.
    /// </summary>
    public bool IsOpenNow => WeekDungeon != WeekDungeonType.None
        ? IsExtra || DataManager.Need<WeekDungeonData>().IsOpen(ServerClock.Now, WeekDungeon)
        : DataManager.Need<SchoolDungeonData>().IsOpen(ServerClock.Now, SchoolDungeon);

    public bool IsUnlocking => Lock.IsUnlocking;

    /// <summary>
    /// The lobby is searched for among the parents at each click, so a unit works only beneath a
    /// FarmingDungeonLobby.
    /// </summary>
    protected override void OnCreate() => button.onClick.Add(() => GetComponentInParent<FarmingDungeonLobby>()!.OnClickUnit(this));

    /// <summary>Each place remembers for itself whether it was seen open.</summary>
    private void SetOpenCondition()
    {
        Lock.PrefsKeyPrefix = WeekDungeon != WeekDungeonType.None ? $"Quest_{WeekDungeon}" : $"Quest_{SchoolDungeon}";
        // Week types not named here share the chase condition, though their keys differ: ChaserA
        // is kept under Quest_ChaserA.
        Lock.SetContentType(WeekDungeon switch
        {
            WeekDungeonType.None => OpenConditionContent.SchoolDungeon,
            WeekDungeonType.FindGift => OpenConditionContent.__Deprecated_WeekDungeon_FindGift,
            WeekDungeonType.Blood => OpenConditionContent.__Deprecated_WeekDungeon_Blood,
            _ => OpenConditionContent.WeekDungeon_Chase,
        });
    }

    public void CheckOpenCondition() => Lock.Check(true);

    public void SetData(FarmingDungeonLocationManageExcelData location)
    {
        LocationId = location.FarmingDungeonLocationId;
        WeekDungeon = location.WeekDungeonType;
        SchoolDungeon = location.SchoolDungeonType;
        // This reads WeekDungeon and SchoolDungeon, as do IsOpenNow and IsExtra below, so both
        // must be assigned before it.
        SetOpenCondition();
        var texts = DataManager.Need<LocalizeData>();
        locationTitleLabel.Text = texts.GetText(location.LocalizeCodeTitle);
        locationInfoLabel.Text = texts.GetText(location.LocalizeCodeInfo);
        // The label is optional. Where it is missing, the right-hand side is not evaluated either.
        openDaysLabel?.Text = WeekDungeon == WeekDungeonType.None ? ScreenLooks.Localize("UI_Dungeon_EveryDay")
            : DungeonDays.Of(WeekDungeon);
        UIService.SetUITexture(bgTexture, location.LocationButtonImagePath, "");
        // An extra place on a closed day counts as open: this cover is off, the extra sign is on
        // and the button takes clicks.
        disableDisplay.SetActive(!IsOpenNow);
        extraDisplay.SetActive(IsExtra);
        button.isColliderEnabled = IsOpenNow;
    }
}

internal static class DungeonDays
{
    /// <summary>
    /// Two open days give two localized names with a dot between them. Seven days, or no list at
    /// all, give the text for every day, and an empty list gives an empty text.
    /// </summary>
    public static string Of(WeekDungeonType type) => DataManager.Need<WeekDungeonData>().GetOpenWeekDays(type) is { Count: < 7 } days
        ? string.Join(" · ", days.Select(static day => ScreenLooks.Localize($"UI_{day}"))) : ScreenLooks.Localize("UI_Dungeon_EveryDay");
}
