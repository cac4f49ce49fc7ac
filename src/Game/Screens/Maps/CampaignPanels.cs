/*
 * Holds the panels laid over a campaign map: the popup for a found parcel, the chosen team with
 * its members and buffs, and the switch for skipping fights. The squad panel is filled anew by
 * Reffresh, which hands each member to a slot, offers healing where the screen allows it, updates
 * the signs over the teams and then fills the buff list. Each buff entry opens the one shared buff
 * popup with its own id and turn. The skip switch works apart from these: it checks whether the
 * stage allows skipping, then reports and saves the player's choice.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What a team has found in a box.</summary>
public sealed class AirDropPopup : Behaviour
{
    [Bind] public UISmallParcelCard RewardInfo = null!;
    [Bind] public ZorvButton ButtonOk = null!;

    private UICampaign? screen;
    private Action? closeCB;

    protected override void OnCreate() => ButtonOk.onClick.Set(Close);

    public void Open(UICampaign map, ParcelInfo parcelInfo, Action callback)
    {
        screen = map;
        closeCB = callback;
        // Map input stays off while the popup is open. Close is what turns it on again, so the
        // popup must be left through Close and not merely hidden.
        screen.OnCanInput(false);
        SceneObject.SetActive(true);
        SoundManager.Instance.PlayUISound("REWARD");
        RewardInfo.Init(parcelInfo, RewardTag.StrategyObject);
    }

    public void Close()
    {
        if (screen != null)
            screen.OnCanInput(true);
        SceneObject.SetActive(false);
        // The callback is taken out of the field before it runs. A second Close then can't run it
        // twice, and a callback that opens the popup again keeps the new one it sets.
        var callback = closeCB;
        closeCB = null;
        callback?.Invoke();
    }
}

/// <summary>What a buff from the map does, and for how long.</summary>
public sealed class BuffInfo : Behaviour
{
    [Bind] public ZorvButton ButtonOk = null!;
    [Bind] public Picture Icon = null!;
    [Bind] public Label InfoLabel = null!, turnLabel = null!;

    protected override void OnCreate() => ButtonOk.onClick.Set(Close);

    public void Open(long id, int turn)
    {
        // An id the tables don't know leaves the popup as it was, closed or showing the earlier
        // buff.
        if (DataManager.Need<CampaignData>().GetStrategyBuff(id) is not StrategyObjectBuffDefineExcel row)
            return;
        SceneObject.SetActive(true);
        InfoLabel.Text = DataManager.Need<LocalizeData>().GetText(row.LocalizeCodeId) ?? "";
        turnLabel.Text = $"{UICampaignBuff.TurnsLeft(row, turn)}";
        UIService.LoadTexture(row.IconPath ?? "", Icon);
    }

    public void Close() => SceneObject.SetActive(false);
}

/// <summary>One buff of the chosen team.</summary>
public sealed class UICampaignBuff : Behaviour
{
    [Bind] public Picture Icon = null!;
    [Bind] public Label Turn = null!;

    private long id;
    private int turn;

    /// <summary>
    /// Must be set before the entry can be clicked. The squad panel does so for its whole list in
    /// OnCreate.
    /// </summary>
    public BuffInfo BuffPopup { get; set; } = null!;

    /// <summary>
    /// The handler reads the fields at the click, so an entry that is reused for another buff opens
    /// the popup for the current one.
    /// </summary>
    protected override void OnCreate() => GetComponent<ZorvButton>()!.onClick.Set(() => BuffPopup.Open(id, turn));

    /// <summary>
    /// A buff gained on turn 3 that lasts 2 turns has 3 + 2 - 4 = 1 left on turn 4. With no running
    /// stage the current turn counts as 0. The result isn't clamped.
    /// </summary>
    public static int TurnsLeft(StrategyObjectBuffDefineExcel row, int since) =>
        since + row.StrategyObjectTurn - (CampaignTask.ActivatedTask?.MainStageSave?.CurrentTurn ?? 0);

    /// <summary>False for one that the tables don't know any more.</summary>
    public bool Initialize(long buffId, int since)
    {
        // Both fields are written even when the row is missing. The caller then reuses this entry
        // for the next buff, or leaves it hidden.
        id = buffId;
        turn = since;
        if (DataManager.Need<CampaignData>().GetStrategyBuff(id) is not StrategyObjectBuffDefineExcel row)
            return false;
        UIService.LoadTexture(row.IconPath ?? "", Icon);
        Turn.Text = $"{TurnsLeft(row, turn)}";
        return true;
    }
}

/// <summary>A member of the chosen team, and how she is.</summary>
public sealed class CampaignSlot : Behaviour
{
    [Bind] public UICharacterCard Card = null!;
    [Bind] public SceneObject Empty = null!, Hp0 = null!;
    [Bind] public Slider HPSlider = null!;
    [Bind] public ZorvButton HealObject = null!;

    /// <summary>None when she needs no help, or there is no healer to ask.</summary>
    public void OfferHeal(Action? heal)
    {
        HealObject.SceneObject.SetActive(heal != null);
        HealObject.onClick.Set(() => heal?.Invoke());
    }

    public void SetEmpty()
    {
        OfferHeal(null);
        Card.SceneObject.SetActive(false);
        Hp0.SetActive(false);
        HPSlider.SceneObject.SetActive(false);
        Empty.SetActive(true);
    }

    /// <summary>`hpRate` in ten-thousandths; none for those that can't be hurt.</summary>
    public void Init(long serverId, long fixedEchelonId, SquadType squad, long? hpRate)
    {
        // Looks among the player's own characters and the fixed ones of the given team. A member
        // found in neither is shown as an empty slot.
        if (ZorvAccount.Instance.CharacterInventory.FindInInventoryOrGetFixedCharacter(serverId, fixedEchelonId, squad) is not
            CharacterObject character)
        {
            SetEmpty();
            return;
        }
        // Clears the offer of the member shown before. A caller that wants to offer healing must
        // therefore do it after Init.
        OfferHeal(null);
        Empty.SetActive(false);
        Card.SceneObject.SetActive(true);
        Card.GetCollider().Enabled = false;
        Card.SetData(character, false, RewardTag.Default);
        HPSlider.SceneObject.SetActive(hpRate != null);
        // 7500 fills the bar to 0.75. With no rate the bar is hidden and its value is 0.
        HPSlider.Value = (hpRate ?? 0) / 10000f;
        // Marks a member at 0. A null rate compares as false, so those that can't be hurt never
        // get the mark.
        Hp0.SetActive(hpRate < 1);
    }
}

/// <summary>The chosen team: its members, its buffs, and the way to the next one.</summary>
public sealed class UICampaignSquadInfo : Behaviour
{
    private const int FewBuffs = 3, MostBuffs = 10;

    [Bind] public CampaignSlot[] MainSlots = [], SupportSlots = [];
    [Bind] public ZorvButton ChangeSquad = null!, BuffShowAll = null!;
    [Bind] public Label EchelonNumber = null!;
    [Bind] public Picture FormationIcon = null!;
    [Bind] public BuffInfo BuffPopup = null!;
    [Bind] public UICampaignBuff[] BuffList = [];
    [Bind] public SceneObject BuffOpen = null!, BuffClose = null!;
    [Bind] public ClipPlayer SquadAni = null!;

    private UICampaign screen = null!;
    private bool buffShowAll;
    /// <summary>
    /// The filled entries are the first buffCount ones of BuffList. BuffToggle relies on that to
    /// know which may be shown.
    /// </summary>
    private int buffCount;

    protected override void OnCreate()
    {
        ChangeSquad.onClick.Set(OnClickChangeSquad);
        BuffShowAll.onClick.Set(() => BuffToggle(!buffShowAll));
        BuffPopup.SceneObject.SetActive(false);
        // All entries share one popup, so opening another buff replaces the text of the first.
        foreach (var buff in BuffList)
            buff.BuffPopup = BuffPopup;
    }

    public void Reffresh(UICampaign map, HexaUnit echelon)
    {
        screen = map;
        SceneObject.SetActive(true);
        EchelonNumber.Text = ScreenLooks.Localize($"UI_ECHOLEN_SETTING_ECHOLEN_0{echelon.EntityId}");
        UIService.SetFormationTexture(FormationIcon, "");
        var team = map.Flow.GetEchelonObject(echelon);
        // One test covers three cases: no team, fewer members than slots, and an id of 0 for a
        // free place. Each gives an empty slot.
        for (var i = 0; i < MainSlots.Length; i++)
            if (team?.MainServerId.ElementAtOrDefault(i) is long id and not 0)
            {
                // A member without an entry in the team's health list counts as unhurt, at 10000.
                MainSlots[i].Init(id, team.FixedEchelonId, SquadType.Main, echelon.HpInfos?.GetValueOrDefault(id, 10000) ?? 10000);
                if (screen.CanHeal(echelon.EntityId, id))
                    MainSlots[i].OfferHeal(() => screen.HealPopup.OpenHealPopup(screen, echelon.EntityId, id));
            }
            else
                MainSlots[i].SetEmpty();
        for (var i = 0; i < SupportSlots.Length; i++)
            if (team?.SupportServerId.ElementAtOrDefault(i) is long id and not 0)
                SupportSlots[i].Init(id, team.FixedEchelonId, SquadType.Support, null);
            else
                SupportSlots[i].SetEmpty();
        foreach (var other in map.Flow.EchelonList)
            if (map.Map.GetVisualUnit(other)?.HexaUI is HexaUI sign)
            {
                // Only the chosen team carries the selection sign, and only in the player's phase;
                // its look tells whether actions are left. The signs of the other teams are
                // closed, which clears the one chosen before. Teams with no visual or sign are
                // passed over.
                if (other.EntityId == echelon.EntityId && map.Flow.State == CampaignState.PlayerPhase)
                    sign.OpenSquadSelect(other.ActionCount > 0);
                else
                    sign.CloseSquadSelect();
            }
        RefreshBuff(echelon);
    }

    private void RefreshBuff(HexaUnit echelon)
    {
        buffCount = 0;
        // The count grows only when Initialize succeeds, so an unknown buff leaves no gap: of
        // three buffs with the second unknown, the first and third fill entries 0 and 1. The limit
        // is tested first, which keeps the index inside BuffList.
        foreach (var (id, turn) in echelon.BuffInfos ?? [])
            if (buffCount < Math.Min(MostBuffs, BuffList.Length) && BuffList[buffCount].Initialize(id, turn))
                buffCount++;
        BuffShowAll.SceneObject.SetActive(buffCount > FewBuffs);
        // Each refresh folds the list again. It comes last because it uses the new count.
        BuffToggle(false);
    }

    private void BuffToggle(bool showAll)
    {
        buffShowAll = showAll;
        BuffOpen.SetActive(!showAll);
        BuffClose.SetActive(showAll);
        // With 5 buffs the folded list shows entries 0 to 2 and the open one 0 to 4. Entries from
        // buffCount on stay hidden either way, as they may hold old buffs.
        for (var i = 0; i < BuffList.Length; i++)
            BuffList[i].SceneObject.SetActive(i < buffCount && (showAll || i < FewBuffs));
    }

    private void OnClickChangeSquad()
    {
        // A refusal is explained by a toast only when nothing is playing on the map. During
        // playback the click is simply ignored.
        if (screen.ChangeSquad())
            StartRoutine(ChangeSquadAni());
        else if (!screen.Flow.IsPlaying)
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast("CampaignCanNotChangeSquad");
    }

    private IEnumerator ChangeSquadAni()
    {
        // Blocks input for the length of the clip. The hold is released when the routine ends,
        // since it belongs to the using.
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        SquadAni.Play("UIAni_Campaign_Unit_Change");
        yield return SquadAni.Wait();
    }
}

/// <summary>Lets easy fights be counted out instead of fought. Not in every chapter, and not from the first day on.</summary>
public sealed class TacticSkipToggle : Behaviour
{
    [Bind] public ZorvToggle toggle = null!;
    [Bind] public SceneObject lockObject = null!;

    private OpenCondition condition;
    private OpenConditionLockReason reason;
    private string lockMessage = "";
    private Action<bool>? onToggle;

    private static CommonSaveData Choices => ClientSaveDataRepository.Instance.Get<CommonSaveData>();

    protected override void OnCreate()
    {
        toggle.Initialize();
        toggle.OnChanged += OnToggle;
    }

    public void Initialize(CampaignStageInfo stage, Action<bool> changed)
    {
        onToggle = changed;
        // Must run before the toggle is set, because OnToggle decides by the condition found here.
        Check(stage);
        var isOpen = condition == OpenCondition.Open;
        // A locked stage shows the toggle off without touching the saved choice, which is used
        // again at the next stage that allows skipping.
        toggle.Value = isOpen && Choices.CampaignTacticSkip;
        lockObject.SetActive(!isOpen);
        // Called directly so that the listener learns the starting value even if the toggle didn't
        // change.
        onToggle(toggle.Value);
    }

    private void Check(CampaignStageInfo stage)
    {
        // Both are cleared because the last stage's reason would otherwise decide which popup
        // appears for this one.
        reason = OpenConditionLockReason.None;
        lockMessage = "";
        // Only a chapter that is found and doesn't allow skipping locks here. Without a chapter
        // the account's general condition decides, and when that check gives no answer the switch
        // is open.
        if (DataManager.Need<CampaignData>().GetChapter(stage.ChapterUniqueId) is { IsEmpty: false, IsTacticSkip: false })
        {
            condition = OpenCondition.Lock;
            lockMessage = ScreenLooks.Localize("UI_Popup_Campaign_CantUseTacticSkip_ChapterCondition");
            return;
        }
        (condition, reason) = ZorvAccount.Instance.OpenCondition.Check(OpenConditionContent.Tactic_Skip) ?? (OpenCondition.Open, default);
    }

    private void OnToggle(ZorvToggle changed, bool value)
    {
        if (condition == OpenCondition.Open)
        {
            onToggle?.Invoke(value);
            Choices.CampaignTacticSkip = value;
            Choices.Save();
            return;
        }
        // While locked, turning off needs no message. This also ends the call that putting the
        // toggle back below may cause, so one click shows one popup.
        if (!value)
            return;
        toggle.Value = false;
        // The chapter lock has its own text and leaves the reason at None, so it takes the second
        // way. A lock from the account's condition has a reason and no text, and gets the popup
        // made for it.
        if (lockMessage == "" && reason != OpenConditionLockReason.None)
            ZorvAccount.Instance.OpenCondition.ShowOpenConditionLockPopup(OpenConditionContent.Tactic_Skip, reason);
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(lockMessage, null));
    }
}
