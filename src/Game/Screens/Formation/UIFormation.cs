/*
 * Runs the screen from the caller's Init to the start of the battle. Init or one of its variants
 * stores the purpose, Co_Loading fetches the teams, and OnOpened chooses a team and lets
 * UIEchelonInfo load it. Changes of tab load another team, and OnEchelonChanged refreshes tags and
 * buttons after each finished load. The action button runs CoAct, which waits for open saves, then
 * Act and CheckMembers, and at last Start calls the caller's action; a popup may stand between and
 * call Start itself. Indexes of tabs count from 0, team numbers from 1.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The team before every battle: its members, and where each one stands.</summary>
public sealed partial class UIFormation : UIBase
{
    [Bind] public UIEchelonInfo UIEchelonInfo = null!;
    [Bind] public Label UIName = null!;
    [Bind] public Picture place = null!;
    [Bind] public IntTabController TabController = null!;
    [Bind(Optional = true)] public ClipPlayer? supActionAnimation;
    /// <summary>
    /// Entry i belongs to tab i and team i + 1, so there must be at least as many tabs as tags.
    /// </summary>
    [Bind(Optional = true)] public SceneObject[] readyTag = [];
    [Bind] public ZorvButton ActionButton = null!;
    [Bind(Optional = true)] public ZorvButton? ReleaseButton;
    [Bind(Optional = true)] public SceneObject? Cost;
    [Bind(Optional = true)] public Label? CostLabel;
    [Bind(Optional = true)] public UIFormation_AssistNoticePopup? uIFormation_AssistNoticePopup;
    [Bind(Optional = true)] public UIFormation_BuffController? buffController;
    [Bind(Optional = true)] public OpponentListRefreshTimer? refreshTimer;
    [Bind(Optional = true)] public ZorvToggle? ArenaSkipToggle;

    /// <summary>Each kind of team comes back with the tab that was looked at last.</summary>
    private readonly Dictionary<EchelonType, int> indexDic = [];

    /// <summary>
    /// Null when the team is only looked at; the action button and the cost are hidden then.
    /// </summary>
    private Action<EchelonType, int>? action;
    /// <summary>
    /// Init resets it, so InitWithEchelonObject sets it afterwards. While it is set, ShowTeam
    /// ignores the player's own teams, except where the stage has a fixed one.
    /// </summary>
    private EchelonObject? echelonObjectFromParameter;
    private int givenNumber;
    /// <summary>
    /// isStarting is true from the press of the action button until Act has returned, and turns
    /// away further presses.
    /// </summary>
    private bool isPractice, isStarting;

    public From FromUI { get; private set; }

    public StageTopography StageTopography { get; private set; }

    /// <summary>The student borrowed for the coming battle.</summary>
    public List<CharacterObject> AssistCharacterObject { get; private set; } = [];

    /// <summary>
    /// Text of the cost label. Empty or "0" hides the cost.
    /// </summary>
    public string SubStageCostAmount { get; set; } = "";

    public long StageId => UIEchelonInfo.StageId;

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// Stored under the current EchelonType, so that type must be set before this is read or
    /// written. A kind not seen yet starts at 0.
    /// </summary>
    private int CurIndex
    {
        get => indexDic.GetValueOrDefault(UIEchelonInfo.EchelonType);
        set => indexDic[UIEchelonInfo.EchelonType] = value;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        UIEchelonInfo.OnEchelonChanged += OnEchelonChanged;
        TabController.OnChanged += OnToggleChanged;
        // No change of tab while a team loads, a figure is dragged or a save is open, since the
        // load would replace the places in the middle of it. The current team's tab is refused as
        // well.
        TabController.SetCanTabFunc(index => UIEchelonInfo is { Init: true, isDragging: false, SavesRunning: 0 }
            && UIEchelonInfo.EchelonEntityId != index + 1);
        ActionButton.onClick.Add(() => StartRoutine(CoAct()));
        CreateArenaParts();
        ReleaseButton?.onClick.Add(() => CampaignTask.ActivatedTask?.RequestWithdrawFrom(this, UIEchelonInfo.EchelonEntityId));
    }

    /// <summary>The screen, its ground and the students of the usual team, while the player still reads about the stage.</summary>
    public static void LoadAhead(long groundId)
    {
        UIManager.LoadAhead(nameof(UIFormation));
        // With little memory only the screen itself is loaded ahead.
        if (GameMain.IsLowMemoryDevice)
            return;
        // Given back at once, it stays until memory is cleared.
        if (FormationStage.PictureOf(groundId) is not "" and var ground)
            AssetLoader.Load(ground).Release();
        if (!Account.EchelonInfo.TryGetEchelon(EchelonType.Adventure, 1, out var team))
            return;
        // Id 0 is an empty slot. The models are only fetched into memory here; no figure is
        // created.
        foreach (var id in team.MainServerId)
            if (id != 0 && Account.CharacterInventory.FindInInventoryOrGetFixedCharacter(id, 0, SquadType.Main) is CharacterObject student)
                ResourceService.LoadForPreload<Template>(CharacterEchelon.AddressOf(student), null);
    }

    /// <summary>`action` gets the team's kind and number. A start index of -1 keeps the tab of the last time.</summary>
    public void Init(From from, long stageId, Action<EchelonType, int>? action, StageTopography stageTopography,
        List<long>? enteredCharacter, int startIndex, bool isPractice)
    {
        // Everything from the last use is overwritten here, so the variants call Init first and
        // add their own values after it.
        echelonObjectFromParameter = null;
        FromUI = from;
        this.action = action;
        StageTopography = stageTopography;
        UIEchelonInfo.FromUI = from;
        UIEchelonInfo.StageId = stageId;
        UIEchelonInfo.EchelonType = GetEchelonType(from);
        // Comes after EchelonType is set, because CurIndex writes under that type.
        if (startIndex >= 0)
            CurIndex = startIndex;
        // The or belongs to the pattern, so isPractice is required for all four modes. A campaign
        // with isPractice true still gives false.
        this.isPractice = isPractice && from is From.Raid or From.TimeAttackDungeon or From.WorldRaid or From.EliminateRaid;
        UIEchelonInfo.DisableCharacters = enteredCharacter ?? [];
        // Cleared so that limits of an earlier world raid or an earlier opponent don't reach the
        // next battle.
        UIEchelonInfo.AvailableCharacterIds = null;
        UIEchelonInfo.OpponentUserDB = null;
    }

    /// <summary>A boss of the world raid may admit only some students.</summary>
    public void InitWorldRaid(bool useFavorBuff, long stageId, Action<EchelonType, int> action, StageTopography stageTopography, bool isPractice)
    {
        // Has to run before the limit below is set, since it clears AvailableCharacterIds.
        Init(From.WorldRaid, stageId, action, stageTopography, null, -1, isPractice);
        if (buffController != null)
            buffController.UseFavorBuffSeason = useFavorBuff;
        var raids = DataManager.Need<WorldRaidData>();
        // Constraint group 0 means no limit. Then, or when stage or group is unknown, the set
        // stays null and admits all.
        if (raids.TryGetStageInfo(stageId, out var stage) && raids.TryGetGroupInfo(stage.GroupId, out var group)
            && group.EchelonConstraintGroupId != 0)
            UIEchelonInfo.AvailableCharacterIds = group.AvailableCharacterIds;
    }

    /// <summary>A team that stands on the map already, to be looked at.</summary>
    public void InitWithEchelonObject(EchelonObject echelon, From from, long stageId, Action<EchelonType, int>? action,
        StageTopography stageTopography, List<long>? enteredCharacter, int startIndex, bool isPractice)
    {
        Init(from, stageId, action, stageTopography, enteredCharacter, startIndex, isPractice);
        echelonObjectFromParameter = echelon;
        // A start index of -1 is shown as number 1, an index of 2 as number 3.
        givenNumber = Math.Max(startIndex, 0) + 1;
    }

    /// <summary>Asked for before the caller has said what the team is for, so both lists always come.</summary>
    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // ToArray takes the teams before the requests; a lazy query would read the lists only
        // after the answer has come. Later only empty main slots are filled again: if the server
        // reports 0 where a borrowed student stood, she returns, while a slot that the server has
        // filled stays as it is.
        var borrowed = Account.EchelonInfo.GetListWithoutEmpty()
            .Where(static team => team.AllCharacterServerIds.Exists(static id => Account.ClanAssistInventory.FindAssist(id) != null))
            .ToArray();
        yield return CoAsk(new EchelonListNetworkTask());
        yield return CoAsk(new EchelonPresetListNetworkTask());
        // The server's list leaves out borrowed students; on the way back from a student's page they still stand there.
        foreach (var team in borrowed)
            if (team.DB is EchelonDB record && Account.EchelonInfo.TryGetEchelon(record.EchelonType, record.EchelonNumber, out var now))
                for (var i = 0; i < now.MainServerId.Length; i++)
                    if (now.MainServerId[i] == 0 && Account.ClanAssistInventory.FindAssist(team.MainServerId[i]) != null)
                        now.MainServerId[i] = team.MainServerId[i];
    }

    /// <summary>Whatever the team is for, it stands on its ground from the first look.</summary>
    public override IEnumerator Co_Filled()
    {
        yield return UIEchelonInfo.ShowGround(place);
    }

    private static IEnumerator CoAsk(AbstractNetworkTask task)
    {
        yield return NetworkTaskManager.Request(task);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Pushed only on a fresh opening; Leave takes one entry off again, so a push on the way
        // back would leave one too many.
        if (!isBack)
            UIManager.Instance.PushToUIFromStack(new UIManager.UIStageCharIdPair(FromUI, 0));
        UIEchelonInfo.Clear();
        isStarting = false;
        // Follows Clear, which sets the number to -1, and goes before ShowTabs, which counts on
        // the new number being set.
        var isFixed = ShowTeam(isBack);
        ShowTabs(isFixed);
        UIName.Text = ScreenLooks.Localize(TitleKey(FromUI, isFixed));
        if (CostLabel != null)
            CostLabel.Text = SubStageCostAmount;
        if (Cost != null)
            Cost.SetActive(SubStageCostAmount is not ("" or "0") && action != null);
        RefreshTagsAndButtons();
        ShowArenaParts();
        UIManager.Instance.Close<UILoading>();
        UIManager.CanInputLayer[InputLayer.CampaignEnter] = true;
    }

    /// <summary>True when the team can't be chosen.</summary>
    private bool ShowTeam(bool isBack)
    {
        // The stage's own team goes before a given one, and that before the player's teams.
        if (FormationStage.FixedEchelonOf(FromUI, StageId) is > 0 and var fixedId)
        {
            StartRoutine(UIEchelonInfo.InitFixedEchelon(fixedId));
            return true;
        }
        if (echelonObjectFromParameter is EchelonObject given)
        {
            // A given team that is itself a lent one is read from the fixed settings by its id;
            // any other is shown from the object.
            StartRoutine(given.FixedEchelonId > 0 ? UIEchelonInfo.InitFixedEchelon(given.FixedEchelonId, givenNumber)
                : UIEchelonInfo.InitConquestManageEchelon(given, givenNumber));
            return true;
        }
        var teams = Account.EchelonInfo[UIEchelonInfo.EchelonType];
        // The remembered tab may lie beyond a list that is now shorter: index 4 with 3 teams goes
        // back to 0. With an empty list the count check below prevents reading teams[0]. If no
        // rested team with members is found, FindIndex gives -1 and the tab stays.
        if (teams.Count <= CurIndex)
            CurIndex = 0;
        // After a fight the next team is asked for, not the one that rests.
        if (!isBack && CurIndex < teams.Count && HasResting(teams[CurIndex])
            && teams.FindIndex(team => team.AllCharacterServerIds.Count > 0 && !HasResting(team)) is >= 0 and var ready)
            CurIndex = ready;
        StartRoutine(UIEchelonInfo.InitEchelon(CurIndex + 1));
        return false;
    }

    /// <summary>
    /// IsUsing is false in modes without borrowed students, so no team rests there.
    /// </summary>
    private bool HasResting(EchelonObject team) => team.AllCharacterServerIds.Exists(UIEchelonInfo.IsUsing);

    private void ShowTabs(bool isFixed)
    {
        var count = isFixed ? 1 : Account.EchelonInfo[UIEchelonInfo.EchelonType].Count;
        // A fixed team is loaded under number 1, which matches index 0; with another index SetTab
        // would ask for one of the player's own teams.
        if (isFixed)
            CurIndex = 0;
        // A single team needs no tabs, so they appear from two teams on.
        for (var i = 0; i < TabController.Tabs.Length; i++)
            TabController.Tabs[i].SceneObject.SetActive(i < count && count > 1);
        // The team's number stands already, so this loads nothing twice.
        TabController.SetTab(CurIndex);
    }

    private void OnToggleChanged(bool value, int current)
    {
        // The tab that is left reports false and is ignored. The tab of the current team and
        // changes while the screen is hidden load nothing either.
        if (!value || current + 1 == UIEchelonInfo.EchelonEntityId || !SceneObject.ActiveInHierarchy)
            return;
        CurIndex = current;
        StartRoutine(UIEchelonInfo.InitEchelon(current + 1));
    }

    /// <summary>The button by which a team was called back goes with it, so it is asked first.</summary>
    private void OnEchelonChanged(bool changed)
    {
        if (changed && ReleaseButton is { SceneObject.ActiveSelf: true } && !UIEchelonInfo.IsDeployedEchelon)
            Toast("Campaign_ReleaseEchelon");
        RefreshTagsAndButtons();
    }

    /// <summary>A team was called back from the map.</summary>
    public void RefreshEchelon() => OnEchelonChanged(true);

    private void RefreshTagsAndButtons()
    {
        // Null away from the map, which hides the ready tags and the release button.
        var map = FormationStage.IsOnMap(FromUI) ? CampaignTask.ActivatedTask?.MainStageSave : null;
        for (var i = 0; i < readyTag.Length; i++)
            readyTag[i].SetActive(TabController.Tabs[i].SceneObject.ActiveSelf && map?.IsDeployedEchelon(i + 1) == true);
        var isDeployed = UIEchelonInfo.IsDeployedEchelon;
        // A team on the map can't be sent again, so this button gives way to the release button.
        ActionButton.SceneObject.SetActive(action != null && !isDeployed);
        if (ReleaseButton != null)
            // Once they walk they stay, and so do those that the stage lends.
            ReleaseButton.SceneObject.SetActive(isDeployed && echelonObjectFromParameter == null && map is { CampaignState: CampaignState.BeforeStart });
        UIEchelonInfo.RefreshCharacterTag();
        buffController?.Initialize(UIEchelonInfo);
    }

    /// <summary>The battle is fought with the team that the server has, so it waits for the last change.</summary>
    private IEnumerator CoAct()
    {
        // A press is dropped, not kept, while another start runs or the team is still loading. A
        // lent team never sets Init and is let through by IsFixedEchelon.
        if (isStarting || UIEchelonInfo is { Init: false, IsFixedEchelon: false })
            yield break;
        isStarting = true;
        try
        {
            // Checked anew each frame, as a save or a load may begin while this waits.
            while (UIEchelonInfo.SavesRunning > 0 || UIEchelonInfo is { Init: false, IsFixedEchelon: false })
                yield return null;
            Act();
        }
        finally
        {
            // Also reached when Act throws, or the button would stay dead until the screen is
            // opened again. If Act only opened a popup, the button works again at once.
            isStarting = false;
        }
    }

    private void Act()
    {
        if (UIEchelonInfo.IsDeployedEchelon)
            return;
        // Support cards alone are not enough; at least one main place must be taken.
        if (UIEchelonInfo.IsMainEmpty)
        {
            Toast("Empty_Echelon");
            return;
        }
        // Names the models on the places as assets to keep when the battle releases others.
        foreach (var position in UIEchelonInfo.Positions)
            if (position.Character is CharacterEchelon model)
                ResourceService.RegisteBattleIgnoreReleaseAssets(model.AddressKey);
        if (MustRest)
        {
            UIManager.Instance.OpenAsync<UIPopup_ArenaPlaywait>();
            return;
        }
        // A lent team skips the check of its members, because the player couldn't change them
        // anyway.
        if (UIEchelonInfo.IsFixedEchelon || CheckMembers())
            Start();
    }

    /// <summary>
    /// Main members first, then support. OfType drops empty places, and the places are read again
    /// on each use, so it follows later changes.
    /// </summary>
    private IEnumerable<CharacterObject> Members =>
        UIEchelonInfo.Positions.Concat<FormationPosition>(UIEchelonInfo.SupportPositions).Select(static position => position.Occupant)
        .OfType<CharacterObject>();

    /// <summary>
    /// False when something speaks against this team, which the player has been told, or when a notice goes on by itself.
    /// </summary>
    private bool CheckMembers()
    {
        // The checks run in order and the first that fails gives the only message.
        if (FormationStage.IsOnMap(FromUI) && Members.Any(who => UIEchelonInfo.IsReady(who.ServerId)))
            return Refuse("Contains_Ready_Character");
        if (Members.Any(UIEchelonInfo.IsForbiddenCharacter))
            return Refuse("WorldRaid_BanCharacterExist");
        if (!FormationStage.HasAssists(FromUI))
            return true;
        if (Members.Any(who => UIEchelonInfo.IsUsing(who.ServerId)))
            return Refuse(FromUI is From.Raid or From.EliminateRaid ? "Contains_Using_Character" : "Contains_Using_Character_TimeAttack");
        // Filled before the popups, as ShowAssistNotice reads it.
        AssistCharacterObject = [.. Members.Where(static who => who.AssistDB != null)];
        // The count is asked first because All is true for an empty team too.
        if (AssistCharacterObject.Count > 0 && Members.All(static who => who.AssistDB != null))
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup =>
                popup.InitializeWithKey("UI_FORMATION_BUTTON_ECHELONEDIT", "AssistCharacterNotUseOnlyAssist", "BUTTON_OK", null));
            return false;
        }
        if (AssistCharacterObject.Count > 0 && !FormationStage.HasAssistLeft(FromUI))
        {
            var key = FromUI == From.Conquest ? "ConquestMaxAssistCountReached" : "AssistCharacterNotUseAssistThisBoss";
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeWithKey("UI_FORMATION_BUTTON_ECHELONEDIT", key, "BUTTON_OK", null));
            return false;
        }
        // Only the two raids ask about empty places. A notice that opens calls Start by itself, so
        // the result is turned round: shown gives false, and Act doesn't start a second time.
        if (FromUI is not (From.Raid or From.EliminateRaid) || IsFull)
            return !ShowAssistNotice();
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
        {
            popup.ChangeOkButtonYellowType();
            popup.InitializeOkCancelWithKey("Popup_Raid_EnterCheckMoreStudent", () =>
            {
                if (!ShowAssistNotice())
                    Start();
            }, null);
        });
        // The popup answers later. With five of six places taken in a raid this returns false, and
        // OK then opens the notice or, without borrowed students, calls Start.
        return false;
    }

    private bool IsFull => Members.Count() == UIEchelonInfo.Positions.Length + UIEchelonInfo.SupportPositions.Length;

    /// <summary>True when it is shown: then it goes on by itself. Practice costs no lent student.</summary>
    private bool ShowAssistNotice()
    {
        // False lets the caller go on by itself: in practice, without borrowed students, or where
        // the screen has no such popup.
        if (isPractice || AssistCharacterObject.Count == 0 || uIFormation_AssistNoticePopup is not UIFormation_AssistNoticePopup notice)
            return false;
        notice.Initialize(AssistCharacterObject, Start);
        return true;
    }

    /// <summary>
    /// Returns false so that CheckMembers can show the reason and stop in one statement.
    /// </summary>
    private static bool Refuse(string toast)
    {
        Toast(toast);
        return false;
    }

    /// <summary>
    /// The caller gets the number counted from 1, not the tab's index. Nothing happens without an
    /// action.
    /// </summary>
    private void Start() => action?.Invoke(UIEchelonInfo.EchelonType, (int)UIEchelonInfo.EchelonEntityId);

    internal static void Toast(string id)
    {
        // Without a living task manager or its toast task the message is dropped silently.
        if (TaskManager.IsAlive)
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(id);
    }

    public override void OnBack()
    {
        if (FromUI == From.ArenaOffense)
            AskToLeaveArena();
        else
            Leave();
    }

    /// <summary>
    /// Calls the base method directly; the override above would open the arena's question again and
    /// never leave.
    /// </summary>
    private void Leave()
    {
        UIManager.Instance.PopUIFromStack();
        base.OnBack();
    }

    /// <summary>The arena has closed the fight meanwhile.</summary>
    public void BackWithErrorCode(WebAPIErrorCode errorCode)
    {
        var message = errorCode switch
        {
            WebAPIErrorCode.ArenaEchelonSettingTimeOver => "ArenaEchelonSettingTimeOver",
            WebAPIErrorCode.ArenaDefenderRankChange => "ArenaDefenderRankChange",
            _ => "",
        };
        // Codes without a message of their own close the screen at once; the two known ones close
        // it when the message is confirmed.
        if (message == "")
            Leave();
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(message, Leave));
    }

    /// <summary>
    /// Closes the frontmost thing first: the notice, then the extra popup, then the team's info,
    /// and the screen only when none of them is open.
    /// </summary>
    public override void OnAndroidBackButton()
    {
        if (uIFormation_AssistNoticePopup is { SceneObject.ActiveSelf: true } notice)
            notice.OnClickBack();
        else if (UIEchelonInfo.SubInfoPopup is { SceneObject.ActiveSelf: true } more)
            more.OnClickBack();
        else if (UIEchelonInfo.OpenInfo is EchelonInfoPopup info)
            info.OnClickBack();
        else
            base.OnAndroidBackButton();
    }

    public override void OnClosed()
    {
        // Empties the main places and resets the number, so the next opening starts without the
        // old team.
        UIEchelonInfo.Clear();
        base.OnClosed();
    }

    /// <summary>All in front grow or weaken with the number of helpers behind.</summary>
    public void ShowSupport(int before, int now)
    {
        // Equal counts play nothing: going from 1 to 2 plays the rise, from 2 to 1 the fall, and
        // swapping one helper for another stays quiet.
        if (now != before)
            SupportAction(now > before);
    }

    public void SupportAction(bool added)
    {
        if (supActionAnimation != null)
            StartRoutine(Utility.Play(supActionAnimation, added ? "UIAni_Formation_Stat_Up" : "UIAni_Formation_Stat_Down", false, null));
    }

    /// <summary>The mission before which `Sample` shows the team.</summary>
    public static long SampleStage { get; set; }

    public override void Sample()
    {
        SampleAccount.FillTeam();
        // The action does nothing but is not null, since null would hide the action button and the
        // cost set below.
        Init(From.SubStage, SampleStage, static (_, _) => { }, StageTopography.Street, null, 0, false);
        SubStageCostAmount = "10";
    }
}
