/*
 * Lets the player pick and save the team that works on a base, building on the general character
 * edit popup. Initialize must run before opening: it keeps the record and starts the base class
 * with the record's team. OnOpened gathers the students deployed on other tiles, and both the
 * offered cards and the automatic choice go by that set. Confirming passes through OnClickOk,
 * TellChangeCount and SaveEchelonSequence to Save, and each of the first three may put a question
 * or stop. Save sends the team and goes back.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Chooses the students that work on a base. One of them may be borrowed, and none leads. Those at work elsewhere can be called over.
/// </summary>
public sealed class UIPopup_Conquest_OperationCharEdit : UIPopup_Formation_CharEdit
{
    [Bind] public Label titleLabel = null!, echelonChangeCountLabelOn = null!;
    [Bind] public SceneObject echelonChangeCountBubbleOn = null!;
    [Bind] public GroupBuffBonusUI groupBuffBonusUI = null!;

    /// <summary>
    /// Server ids of the students in the teams of other tiles, rebuilt at each opening. They are
    /// left out of the automatic choice, while picking one by hand leads to a question in
    /// OnClickOk.
    /// </summary>
    private readonly HashSet<long> disableServerId = [];
    private List<long> originalServerIds = [];
    private UIConquest? uiConquest;
    private ConquestTile tileData = null!;

    public ConquestEchelonDB ConquestEchelon { get; private set; } = null!;

    private string ManageWord => ConquestWords.Manage(tileData);

    // This popup has no formation screen behind it.

    protected override UIEchelonInfo? View => null;

    protected override bool HasAssists => true;

    protected override EchelonType AssistType => EchelonType.EventContent;

    /// <summary>Before it opens. A base without a team brings a new record.</summary>
    public void Initialize(UIConquest? screen, ConquestEchelonDB conquestEchelonDB, ConquestTile tile)
    {
        uiConquest = screen;
        tileData = tile;
        ConquestEchelon = conquestEchelonDB;
        // The caller must supply an EchelonDB, even for a base without a team, since it is
        // dereferenced right below.
        var team = conquestEchelonDB.EchelonDB!;
        // WithAssist puts the borrowed student into the team, because the record names her apart
        // from it.
        Begin(EchelonType.ConquestManage, team.EchelonNumber, new EchelonObject(team).WithAssist(conquestEchelonDB.AssistUseInfo),
            team.LeaderServerId, SquadType.Main);
    }

    public override void OnOpened(bool isBack)
    {
        // Filled before base.OnOpened, so that cards offered from then on can already consult it.
        // The check for a missing tile comes later, hence the null-conditional access to tileData
        // here.
        disableServerId.Clear();
        disableServerId.UnionWith((Account.ConquestContentObject.ConquestEchelonDBs ?? [])
            .Where(team => team.TileUniqueId != tileData?.TileUniqueId).SelectMany(static team => team.EchelonDB?.AllCharacterServerIds ?? []));
        base.OnOpened(isBack);
        if (tileData == null)
        {
            UIManager.Instance.Close(this);
            return;
        }
        uiConquest?.Remember(this);
        titleLabel.Text = ScreenLooks.Localize("UI_CONQUESTMANAGE_UNIT_EDIT_BUTTON", ManageWord);
        // A limit of 0 means that changes aren't counted, and the bubble is hidden. With a limit
        // of 5 and 2 used, the label gets 3 and 5.
        var (limit, used) = ConquestOperationEchelonInfo.Changes;
        echelonChangeCountBubbleOn.SetActive(limit > 0);
        echelonChangeCountLabelOn.Text = ScreenLooks.Localize("UI_CONQUESTMAPMANAGE_MANAGE_AMOUNT", limit - used, limit);
    }

    protected override void SetEchelonSlots()
    {
        base.SetEchelonSlots();
        originalServerIds = allCharacterServerId;
    }

    // What speaks against a student.

    private bool IsDeployed(long serverId) => disableServerId.Contains(serverId);

    public override bool IsUsing(long serverId) => false;

    /// <summary>
    /// Work on another tile is reported through this one check; IsUsing and IsBlackList answer
    /// false for everybody.
    /// </summary>
    public override bool IsReady(long serverId) => IsDeployed(serverId);

    public override bool IsBlackList(CharacterObject character) => false;

    public override string Explain(string key) => ScreenLooks.Localize(key, ManageWord);

    protected override FormationCharacter Offer(CharacterObject who, DateTime now)
    {
        // A student already chosen skips both assist conflicts below, which are meant for those
        // who could still be added.
        var isSelected = ContainsSlot(who);
        return new()
        {
            Character = who,
            IsSelect = isSelected,
            DeployedOnBase = IsDeployed(who.ServerId),
            AssistSameEchelon = !isSelected && EchelonSameCharacter(who),
            AssistOtherOperationTile = !isSelected && who.AssistDB is AssistCharacterDB lent
                && Account.ConquestContentObject.IsUsedInOtherOperationTile(lent, tileData.TileUniqueId),
            EventContentId = ConquestEchelon.EventContentId,
        };
    }

    /// <summary>
    /// The requested state is ignored and the mark is switched off for every card.
    /// </summary>
    protected override void SetLeaderMark(UICharacterCard targetCard, bool on) => Utility.SetActive(targetCard.LeaderMark, false);

    protected override void RefreshGroupBuff()
    {
        if (tileData != null)
            groupBuffBonusUI.ShowWork(tileData, Members);
    }

    /// <summary>Those of the base's schools first. Of the best only; a second self of one of them leaves her place empty.</summary>
    protected override void SetAutoCharacters()
    {
        if (tileData == null)
            return;
        DataManager.Need<ConquestData>().TryGetConquestGroupBonus(tileData.ConquestTileExcel.GroupBonusId, out var bonus);
        // Without a bonus row no school is preferred, and the order falls to TeamOrder alone.
        var schools = bonus?.Schools ?? [];
        // True sorts above false in descending order, which puts the favoured schools in front;
        // TeamOrder decides within each group.
        var free = Account.CharacterInventory.All.Where(who => !IsDeployed(who.ServerId))
            .OrderByDescending(who => schools.Contains(who.School)).ThenBy(static who => who, new TeamOrder(0)).ToList();
        // Shared by both calls of Take, so a person picked among the main students isn't picked
        // again for support unless the same person is allowed.
        HashSet<long> persons = [];
        Take(autoMainCharacters, SquadType.Main, MainCharacter.Length);
        Take(autoSupportCharacters, SquadType.Support, SupportCharacter.Length);

        // The first count students of the squad are cut off before the check for the same person.
        // If the third of four is a second self of the first, three remain and the fifth doesn't
        // move up.
        void Take(List<CharacterObject> picks, SquadType squad, int count)
        {
            picks.Clear();
            picks.AddRange(free.Where(who => who.SquadType == squad).Take(count).Where(who => persons.Add(who.PersonalityId) || IsSamePersonAllowed));
        }
    }

    // Confirming.

    protected override bool ShouldOkButtonBeDisabled() => ConquestOperationEchelonInfo.Changes is { Limit: > 0 } changes && changes.Used >= changes.Limit;

    /// <summary>Here a borrowed student may also work alone.</summary>
    protected override bool AssistFormationCheck()
    {
        // Two rules, checked in order: at most one borrowed student, and no UniqueId twice, as
        // when a borrowed student stands beside the player's own copy. The first broken rule
        // supplies the message, and an empty message means that the team may be saved.
        var message = Members.Count(static who => who.AssistDB != null) > 1 ? ScreenLooks.Localize("AssistCharacterSetCountOver", 1)
            : Members.CountBy(static who => who.UniqueId).Any(static kind => kind.Value > 1)
            ? ScreenLooks.Localize("AssistCharacterNotSetSameCharacter") : "";
        if (message != "")
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize(ScreenLooks.Localize("UI_FORMATION_BUTTON_ECHELONEDIT"),
                message, ScreenLooks.Localize("BUTTON_OK"), null));
        // Returned without waiting for the popup, which merely informs.
        return message == "";
    }

    protected override void OnClickOk()
    {
        // Taking a student away from another base needs consent first. Agreeing leads on to
        // TellChangeCount, so two questions can follow one another.
        if (allCharacterServerId.Exists(IsDeployed))
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("UI_CONQUESTMANAGE_MANAGEUNIT_OVERLAP_INFO", TellChangeCount, null));
        else
            TellChangeCount();
    }

    /// <summary>Other places for the same students don't count as a change.</summary>
    private void TellChangeCount()
    {
        var (limit, used) = ConquestOperationEchelonInfo.Changes;
        // Both lists are sorted before comparing, so 3, 1, 2 equals 1, 2, 3. Without a limit, or
        // with the same students, saving goes ahead unasked. Otherwise the text gets the price of
        // 1 change and the rest before and after: with a limit of 5 and 2 used, that is 1, 3 and
        // 2.
        if (limit == 0 || originalServerIds.Order().SequenceEqual(allCharacterServerId.Order()))
            SaveEchelonSequence();
        else
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(
                ScreenLooks.Localize("UI_CONQUESTMANAGE_BASETILE_EDIT_COUNT_INFO", 1, limit - used, limit - used - 1), SaveEchelonSequence, null));
    }

    private void SaveEchelonSequence()
    {
        // A team that breaks a rule is not sent, and the popup stays open for corrections.
        if (AssistFormationCheck())
            StartRoutine(Save());
    }

    /// <summary>The place of a borrowed student stays empty in the record, which names her beside it.</summary>
    protected override IEnumerator Save()
    {
        if (uiConquest is not UIConquest screen)
            yield break;
        // Released when the routine ends, so it covers the request as well as the way back.
        using var hold = InputProtecter.Hold(InputLayer.InitEchelon);
        var team = Edited();
        // OwnIdOf gives 0 for an empty card and for a borrowed student, and the other places keep
        // their position: own 11, borrowed, own 13 becomes 11, 0, 13.
        team.TryResetMain([.. MainCharacter.Select(OwnIdOf)]);
        team.TryResetSupport([.. SupportCharacter.Select(OwnIdOf)]);
        // The borrowed student travels in ClanAssistUseInfo. Taking the first is enough, because
        // AssistFormationCheck lets no more than one through.
        yield return NetworkTaskManager.Send(new ConquestDeployEchelonNetworkTask
        {
            EventContentId = screen.ConquestEventContentId,
            Difficulty = screen.CurrentStageDifficulty,
            TileUniqueId = tileData.TileUniqueId,
            EchelonDB = team,
            ClanAssistUseInfo = AssistUses().FirstOrDefault(),
        });
        OnBack();

        static long OwnIdOf(UICharacterCard card) => card.CharacterObject is { AssistDB: null } who ? who.ServerId : 0;
    }

    public override void OnBack()
    {
        // Takes out its own name alone, whereas the operation popup clears the whole collection
        // when the player goes back from there.
        uiConquest?.OpenedPopupUIs.Remove(Name);
        base.OnBack();
    }

    /// <summary>Both popups come back with the map.</summary>
    public override void OpenCharacterDetail(long serverId)
    {
        UIManager.Instance.Close<UIPopup_Conquest_Operation>();
        base.OpenCharacterDetail(serverId);
    }

    public override void SampleLoading()
    {
        var tile = UIConquest.SampleTile(ConquestTileType.Base);
        SampleAccount.FillTeam();
        // Passes no screen, so Save ends at its first check and a sample sends nothing.
        Initialize(null, new() { TileUniqueId = tile.TileUniqueId, EchelonDB = new EchelonDB(0) }, tile);
    }

    /// <summary>
    /// Does nothing, as SampleLoading has already put a team and a tile in place.
    /// </summary>
    public override void Sample()
    {
    }
}
