/*
 * Fills the pause menu from the running battle and lets time go on when it closes. The battle
 * screen passes itself in through SetPauser; OnOpened then shows title, terrain, team and room
 * time, and OnClosed unpauses that screen. The battle, its task and the tutorial are looked up at
 * each use and may be missing. Show also sets which button group counts and which message the exit
 * popup will use, so both are ready before a button is clicked.
 */
namespace Zorv.Screens;

/// <summary>The battle stands still: its teams and its place, and the ways on and out.</summary>
public sealed partial class UIPause : UIBase
{
    [Bind(Optional = true)] public SceneObject? EmptyList, NormalSet;
    [Bind(Optional = true)] public Label? EmptyLabel;
    /// <summary>
    /// HpSliders and CharacterEmojis share this array's index. The team is cut to the number of
    /// cards only, so those two must be at least as long; the support arrays pair up in the same
    /// way.
    /// </summary>
    [Bind] public UICharacterCard[] CharacterCards = [];
    [Bind] public Slider[] HpSliders = [];
    [Bind] public Sprite[] CharacterEmojis = [];
    [Bind] public UICharacterCard[] SupportCharacterCards = [];
    [Bind] public Sprite[] SupportCharacterEmojis = [];
    [Bind] public ZorvButton ButtonX = null!;

    /// <summary>The arena has buttons of its own: a match can't be retried. Each list holds the arena's first.</summary>
    [Bind] public SceneObject[] NormalAndRaidButtonGroup = [];
    [Bind] public ZorvButton[] ButtonContinueBind = [];
    [Bind] public ZorvButton[] ButtonExitBind = [];
    [Bind] public ZorvButton[] ButtonOptionBind = [];
    [Bind] public ZorvButton ButtonRetry = null!;

    [Bind] public Label StageNumLabel = null!;
    [Bind] public Label StageNameLabel = null!;
    [Bind] public Sprite ThemeSprite = null!;
    [Bind] public UIPause_Roomtime RoomTime = null!;

    /// <summary>
    /// Held from SetPauser until closing, then cleared, so that one pause is ended once.
    /// </summary>
    private UIBattle? pauser;
    private string exitMessageKey = "";
    /// <summary>
    /// Index into the button lists: 0 for the arena's set, 1 for the other.
    /// </summary>
    private int retryFlag;

    public override bool HasBGM => false;

    private static ZorvBattleTask? Flow => TaskManager.Instance.GetTask<ZorvBattleTask>();

    private static Battle? Battle => Flow?.Battle;

    private static TutorialTask? Tutorial => TaskManager.Instance.GetTask<TutorialTask>();

    /// <summary>
    /// Follows retryFlag, so it names the right button only after Show has set the flag.
    /// </summary>
    private ZorvButton ButtonExit => ButtonExitBind[retryFlag];

    protected override void OnCreate()
    {
        base.OnCreate();
        // The buttons of both sets are wired here, once; Show later decides which set can be seen.
        foreach (var button in ButtonContinueBind)
            button.onClick.Add(OnBack);
        foreach (var button in ButtonExitBind)
            button.onClick.Add(OnClickExit);
        foreach (var button in ButtonOptionBind)
            button.onClick.Add(static () => UIManager.Instance.OpenAsync<UIPause_Option>());
        ButtonX.onClick.Set(OnBack);
        ButtonRetry.onClick.Add(OnClickRetry);
    }

    /// <summary>The screen that stopped the time, and lets it run again.</summary>
    public void SetPauser(UIBattle screen) => pauser = screen;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Without a battle the screen opens with whatever it showed before.
        if (Battle is Battle battle)
            Show(battle);
    }

    public override void OnBack() => UIManager.Instance.Close(this);

    public override void OnClosed()
    {
        base.OnClosed();
        // Unpausing sits here and not in OnBack, so a close that does not come through the back
        // button also lets the battle run on.
        if (pauser != null)
            pauser.Unpause();
        pauser = null;
    }

    // What is fought, and the fighters.

    private void Show(Battle battle)
    {
        var isArena = battle.BattleType == BattleTypes.Arena;
        // Must come before the loop and before ButtonExit, since both read it.
        retryFlag = isArena ? 0 : 1;
        for (var i = 0; i < NormalAndRaidButtonGroup.Length; i++)
            NormalAndRaidButtonGroup[i].SetActive(i == retryFlag);
        // Giving up is barred in the arena and in the tutorial's prologue battle. Without a
        // tutorial task the check yields null, which counts as "not the prologue", so the button
        // works.
        ButtonExit.isColliderEnabled = !isArena && Tutorial?.IsTutorialPrologueBattleStateCheck() != true;
        UIService.SetUISprite(ThemeSprite, UIService.GetStageTopographyIconSpriteName(battle.StageTopography) ?? "");
        ShowTitle(battle);
        // Kept for OnClickExit, which opens its popup later.
        exitMessageKey = ExitMessageKey(battle.BattleType);
        ShowTeam(battle);
        ShowRoomTime(battle.BattleType);
    }

    private static string ExitMessageKey(BattleTypes type) => type switch
    {
        BattleTypes.WeekDungeonChaserA or BattleTypes.WeekDungeonChaserB or BattleTypes.WeekDungeonChaserC => "UI_PAUSE_MSG_GIVEUP_CHASER",
        BattleTypes.WeekDungeonBlood or BattleTypes.WeekDungeonFindGift or BattleTypes.SchoolDungeonA or BattleTypes.SchoolDungeonB
            or BattleTypes.SchoolDungeonC =>
            "UI_PAUSE_MSG_GIVEUP_WEEKDUNGEON",
        _ => "UI_PAUSE_MSG_GIVEUP",
    };

    private void ShowTeam(Battle battle)
    {
        // Every slot is hidden first, because the team may be smaller than the last one shown:
        // three fighters after four would otherwise leave the fourth card standing.
        foreach (var part in (IEnumerable<Component>)[.. CharacterCards, .. HpSliders, .. CharacterEmojis, .. SupportCharacterCards,
            .. SupportCharacterEmojis])
            part.SceneObject.SetActive(false);
        // Summoned, projectile-bound and NPC members get no card. Take comes after this filter, so
        // they use up no place, and no index runs past the cards.
        var members = battle.PlayerGroup.ActiveCharacters.Where(static member =>
            member is not (SummonedCharacter or ProjectileBoundCharacter) && !member.IsNPC).Take(CharacterCards.Length).ToArray();
        for (var i = 0; i < members.Length; i++)
        {
            ShowMember(battle, CharacterCards[i], CharacterEmojis[i], members[i], members[i].ServerId, members[i].CharacterId, true);
            HpSliders[i].SceneObject.SetActive(true);
            // The raw rate counts in ten-thousandths: 7500 becomes 0.75 on the slider.
            HpSliders[i].Value = members[i].HitPointRate.RawValue * 0.0001f;
        }
        // Supporters go into cards of their own and get no health slider.
        var supporters = battle.PlayerSupporters.Where(static supporter => !supporter.IsNPC).Take(SupportCharacterCards.Length).ToArray();
        for (var i = 0; i < supporters.Length; i++)
            ShowMember(battle, SupportCharacterCards[i], SupportCharacterEmojis[i], supporters[i], supporters[i].ServerId,
                supporters[i].CharacterId, false);
        var isAnyone = members.Length + supporters.Length > 0;
        // The two sets exclude each other: one fighter or supporter is enough for the normal one,
        // and with nobody the empty list takes its place.
        Utility.SetActive(NormalSet, isAnyone);
        Utility.SetActive(EmptyList, !isAnyone);
        Utility.SetText(EmptyLabel, ScreenLooks.Localize("UIPOPUP_EVENT_PAUSE_TEXT_STUDENTS_EMPTY"));
    }

    /// <summary>
    /// Fills one card from the character's record if BattleMembers finds one, otherwise from the
    /// bare character id. The face is added only when the terrain has a matching stat and that stat
    /// has a sprite.
    /// </summary>
    private static void ShowMember(Battle battle, UICharacterCard card, Sprite face, BattleEntity member, long serverId, long characterId,
        bool isMain)
    {
        card.SceneObject.SetActive(true);
        if (BattleMembers.Find(battle.BattleType, battle.StageId, battle.Setting.FixedEchelonId, serverId, characterId,
            isMain) is CharacterObject record)
            card.SetData(record, false, RewardTag.Default);
        else
            card.SetUI(ParcelType.Character, characterId, -1, false, RewardTag.Default);
        // The menu only shows the fighters.
        card.isMyAsset = false;
        // Leaving here keeps the face hidden, as ShowTeam left it. A null and an empty sprite name
        // are treated alike.
        if (AdaptationTo(battle.StageTopography) is not StatType stat
            || UIService.GetTerrainAdaptationStatSpriteName((TerrainAdaptationStat)member.CurrentStat[stat]) is not { Length: > 0 } name)
            return;
        face.SceneObject.SetActive(true);
        UIService.SetUISprite(face, name);
    }

    /// <summary>
    /// Null for any other terrain, which means no face is shown.
    /// </summary>
    private static StatType? AdaptationTo(StageTopography topography) => topography switch
    {
        StageTopography.Street => StatType.StreetBattleAdaptation,
        StageTopography.Outdoor => StatType.OutdoorBattleAdaptation,
        StageTopography.Indoor => StatType.IndoorBattleAdaptation,
        _ => null,
    };

    private void ShowRoomTime(BattleTypes type)
    {
        // Hidden first, so that the early return below and the battle types without a room leave
        // it hidden.
        RoomTime.Activate(false);
        if (type is BattleTypes.SingleRaid or BattleTypes.MultiRaid or BattleTypes.PracticeRaid or BattleTypes.EliminateRaid)
        {
            if (ZorvAccount.Instance.PlayingRaidObject.RaidLobbyInfo?.PlayingRaidDB is not RaidDB raid)
                return;
            // The data goes in before the display is switched on.
            RoomTime.SetData(raid);
            RoomTime.Activate(true);
        }
        else if (type == BattleTypes.TimeAttack && ZorvAccount.Instance.TimeAttackObject.GetOpenedRoom() is TimeAttackDungeonRoomDB room)
        {
            RoomTime.SetData(room);
            RoomTime.Activate(true);
        }
    }

    /// <summary>
    /// Fills the screen with example values and needs no running battle, so Show is not involved.
    /// </summary>
    public override void SampleOpened()
    {
        SampleAccount.Fill();
        StageNumLabel.Text = ScreenLooks.Localize("UIPOPUP_PAUSE_TEXT_MISSION");
        StageNameLabel.Text = $"{ScreenLooks.Localize("UIPOPUP_PAUSE_TEXT_NORMAL")} 1-4 "
            + $"{DataManager.Need<CampaignData>().GetStageInfo(1011203)?.GetStageName()}";
        NormalAndRaidButtonGroup[0].SetActive(false);
        Utility.SetActive(EmptyList, false);
        RoomTime.Activate(false);
        // Dealt out to the main cards first, then to the support cards, until either students or
        // cards run out: four main and two support cards would take all six.
        long[] students = [10001, 10003, 10004, 10006, 10009, 10010];
        var cards = (UICharacterCard[])[.. CharacterCards, .. SupportCharacterCards];
        for (var i = 0; i < cards.Length && i < students.Length; i++)
            cards[i].SetData(new CharacterObject(CharacterDBFactory.Create(students[i])), false, RewardTag.Default);
        // Gives each bar a different length: 0.35, 0.55, 0.75, 0.95 for the first four.
        for (var i = 0; i < HpSliders.Length; i++)
            HpSliders[i].Value = 0.35f + 0.2f * i;
    }
}
