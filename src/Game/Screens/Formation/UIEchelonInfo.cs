/*
 * Puts one team on its places and answers questions about it for the formation screen. The public
 * Init routines choose the team and pass through Begin, which stores its number, to Load, which
 * clears the places, starts a figure for each main member and sets the support cards directly.
 * Loads may overlap: loadCount tells an outdated one to drop its figures and skip its final step.
 * Once a load is over, OnEchelonChanged lets the owner refresh its tabs and buttons. FromUI,
 * StageId, EchelonType and the limits on students must be set before loading, since the lookups
 * read them.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>One team on the screen: four students that stand there, two cards behind them. What is changed here is saved at once.</summary>
public sealed partial class UIEchelonInfo : Behaviour
{
    private const float FigureScale = 580, PlacingSeconds = 0.2f, ToUnits = 0.0001f;

    /// <summary>
    /// A new figure is parked here for PlacingSeconds and only then given to its place by
    /// CoCreateFigure.
    /// </summary>
    private static readonly Vector3 outOfSight = new(99999, 99999, 0);

    [Bind] public TeamPosition[] Positions = [];
    [Bind] public SupportPosition[] SupportPositions = [];
    [Bind(Optional = true)] public Label? EchelonNumberLabel;

    /// <summary>
    /// Number of the newest load. Each Load keeps its own copy, and a difference between the two
    /// means that a later load has taken over.
    /// </summary>
    private int loadCount;

    /// <summary>
    /// The value is false after a plain load. With true, UIFormation may also show the toast about
    /// a team that was called back.
    /// </summary>
    public event Action<bool>? OnEchelonChanged;

    public EchelonType EchelonType { get; set; } = EchelonType.Adventure;

    public UIFormation.From FromUI { get; set; }

    /// <summary>
    /// Counted from 1, so it is the tab's index plus one; -1 while no team is chosen.
    /// </summary>
    public long EchelonEntityId { get; private set; } = -1;

    public long StageId { get; set; }

    /// <summary>The opponent in the arena; null elsewhere.</summary>
    public ArenaUserDB? OpponentUserDB { get; set; }

    /// <summary>Students that fought elsewhere in this content already.</summary>
    public List<long> DisableCharacters { get; set; } = [];

    /// <summary>The students that a world raid admits; null for all.</summary>
    public HashSet<long>? AvailableCharacterIds { get; set; }

    /// <summary>The team stands and can be changed.</summary>
    public bool Init { get; private set; }

    /// <summary>A stage lends this team.</summary>
    public bool IsFixedEchelon { get; private set; }

    /// <summary>Saves that the server hasn't answered yet.</summary>
    public int SavesRunning { get; private set; }

    private static ZorvAccount Account => ZorvAccount.Instance;

    private static EchelonListObject Teams => Account.EchelonInfo;

    /// <summary>
    /// With the number at -1, Math.Max turns it into 1, so the first team is read instead of a
    /// number that no team has.
    /// </summary>
    public EchelonObject Stored => Teams.GetEchelon(EchelonType, Math.Max(1, EchelonEntityId));

    /// <summary>
    /// Main places come first, then the support places.
    /// </summary>
    internal IEnumerable<FormationPosition> AllPositions => Positions.Concat<FormationPosition>(SupportPositions);

    /// <summary>
    /// Each place gets its index here. The same index reads MainServerId or SupportServerId in a
    /// load, so the order of the arrays decides who stands where.
    /// </summary>
    protected override void OnCreate()
    {
        for (var i = 0; i < Positions.Length; i++)
            Positions[i].InitUI(this, i);
        for (var i = 0; i < SupportPositions.Length; i++)
            SupportPositions[i].InitUI(this, i);
        CreateButtons();
    }

    /// <summary>
    /// Sets the number back to -1, so that no tab counts as the current one until Begin stores a
    /// new number.
    /// </summary>
    public void Clear()
    {
        OpenCharacterDetailOrFormationPopup = false;
        EchelonEntityId = -1;
        foreach (var position in Positions)
            position.ClearCharacter();
        StopTags();
    }

    public void StopTags()
    {
        foreach (var position in AllPositions)
            position.StopTags();
    }

    /// <summary>The place of the coming fight; each player of the arena chooses where she is attacked.</summary>
    public Answer<Texture?> ShowGround(Picture behind)
    {
        var ground = FormationStage.GroundOf(FromUI, StageId);
        // Without an opponent the player's own defence team supplies the map. The pattern with var
        // matches whatever the id is and only names it; if the arena data lacks that map, the
        // stage's ground stays.
        if (FormationStage.IsArena(FromUI) && (OpponentUserDB ?? Account.ArenaObject.DefenseUserDB).TeamSettingDB.MapId is var chosen
            && DataManager.Need<ArenaData>().TryGetArenaMapExcel(chosen, out var map))
            ground = map.GroundId;
        return new(done => behind.Load(FormationStage.PictureOf(ground), behind.ErrorAddress, done));
    }

    // Loading. A team that is asked for while another one loads wins.

    public IEnumerator InitEchelon(long echelonEntityId)
    {
        // Must come before Stored is read, because Stored looks the team up by the number that
        // Begin sets.
        Begin(echelonEntityId, isFixed: false);
        yield return InitEchelon(Stored, false);
        // If another load took over, Init is still false here and the filter returns without
        // touching the places.
        FilterForbiddenCharacters();
    }

    /// <summary>After a change in the editor one of the new members speaks.</summary>
    public IEnumerator InitEchelon(EchelonObject echelon, bool fromFormationPopup)
    {
        // Collected before Load empties the places. An empty place counts as 0, which does no harm
        // because only present students are compared with the set later.
        var before = Positions.Select(static position => position.Occupant?.ServerId ?? 0).ToHashSet();
        // Load calls the last argument only when it is still the newest load, so this stays false
        // for one that was overtaken, and the newer load is left to set Init and raise the event.
        var isOver = false;
        Init = false;
        IsFixedEchelon = false;
        yield return Load(slot => Find(echelon, echelon.MainServerId[slot], SquadType.Main),
            slot => Find(echelon, echelon.SupportServerId[slot], SquadType.Support), echelon.LeaderServerId, echelon.MulliganUniqueIds,
            () => isOver = true);
        if (!isOver)
            yield break;
        Init = true;
        RefreshButtons();
        if (fromFormationPopup)
            Greet([.. Positions.Select(static position => position.Occupant).OfType<CharacterObject>()
                .Where(who => !before.Contains(who.ServerId))]);
        OnEchelonChanged?.Invoke(false);
    }

    private static void Greet(CharacterObject[] newOnes)
    {
        // Next(0) returns 0, and reading element 0 of an empty array would throw.
        if (newOnes.Length == 0)
            return;
        var name = newOnes[Random.Shared.Next(newOnes.Length)].CharacterExcel.ModelPrefabName;
        AudioService.CreateCommonVoicePlayInfo(VoiceEvent.Formation, name, static voice =>
        {
            if (voice != null)
                SoundManager.Instance.PlayVoice(voice.SoundClip);
        });
    }

    /// <summary>
    /// Server id 0 marks an empty slot. Otherwise the player's own or the fixed students are
    /// searched first, and a borrowed one is looked for only when that finds nothing.
    /// </summary>
    private static CharacterObject? Find(EchelonObject echelon, long serverId, SquadType squad) => serverId == 0 ? null
        : Account.CharacterInventory.FindInInventoryOrGetFixedCharacter(serverId, echelon.FixedEchelonId, squad)
        ?? Account.ClanAssistInventory.FindAssist(serverId);

    /// <summary>The team that the stage lends. Its members can't be moved.</summary>
    public IEnumerator InitFixedEchelon(long fixedEchelonId, int shownNumber = 1)
    {
        // Init stays false for a lent team, even after loading; UIFormation.CoAct therefore
        // accepts IsFixedEchelon in its place.
        Begin(1, isFixed: true);
        ShowNumber(shownNumber);
        var settings = Account.FixedEchelonSetting;
        // An unknown id gives an empty list, and ElementAtOrDefault then returns null for each
        // slot, so the places stay empty instead of the load failing.
        var main = settings.FixedEchelonMainCharacterObjects.GetValueOrDefault(fixedEchelonId) ?? [];
        var support = settings.FixedEchelonSupportCharacterObjects.GetValueOrDefault(fixedEchelonId) ?? [];
        var leader = settings.FixedEchelonSettingMainLeaderIDs.GetValueOrDefault(fixedEchelonId);
        // The students of a fixed team have no numbers of their own, so the leader is known by her place.
        yield return Load(main.ElementAtOrDefault, support.ElementAtOrDefault, -1, [], () =>
        {
            // Runs after all figure routines have ended, so the models can be reached through
            // their places. A place whose model could not be loaded fails the type check and is
            // skipped.
            foreach (var position in Positions)
                if (position.Character is CharacterEchelon model)
                {
                    model.IsLeader = model.CharacterObject.UniqueId == leader;
                    position.RefreshLeader();
                }
            OnEchelonChanged?.Invoke(false);
        });
    }

    /// <summary>A team that stands on the map: looked at, not changed.</summary>
    public IEnumerator InitConquestManageEchelon(EchelonObject echelon, int shownNumber)
    {
        Begin(1, isFixed: true);
        ShowNumber(shownNumber);
        yield return InitEchelon(echelon, false);
        // InitEchelon has just set Init to true and IsFixedEchelon to false, as for a team of
        // one's own. Both are turned round again after it, so the order matters.
        Init = false;
        IsFixedEchelon = true;
    }

    /// <summary>
    /// Common start of the loads by number: it locks the team through Init and stores the new
    /// number before anything is awaited, so tab checks see the new team at once.
    /// </summary>
    private void Begin(long entityId, bool isFixed)
    {
        Init = false;
        IsFixedEchelon = isFixed;
        EchelonEntityId = entityId;
        SetFixedEchelonInputActive(!isFixed);
        Utility.SetActive(AutoTeamButton, false);
        ShowNumber(entityId);
    }

    /// <summary>
    /// The number is put straight behind a zero: 3 gives the key ending in 03.
    /// </summary>
    private void ShowNumber(long number)
    {
        if (EchelonNumberLabel != null)
            EchelonNumberLabel.Text = ScreenLooks.Localize($"UI_ECHOLEN_SETTING_ECHOLEN_0{number}");
    }

    /// <summary>
    /// Figures load side by side, so the wait is about as long as the slowest one. Main members get
    /// a model through CoCreateFigure, while support cards take the CharacterObject itself.
    /// </summary>
    private IEnumerator Load(Func<int, CharacterObject?> main, Func<int, CharacterObject?> support, long leaderId, List<long> firstCards,
        Action done)
    {
        // Held until the iterator ends, also when it ends by an exception.
        using var hold = InputProtecter.Hold(InputLayer.InitEchelon);
        // If load 1 still runs when a second one starts, loadCount becomes 2; the figures of the
        // first then find 1 == 2 false and give themselves up.
        var load = ++loadCount;
        var figures = new List<Routine?>();
        for (var i = 0; i < Positions.Length; i++)
        {
            var (position, who) = (Positions[i], main(i));
            position.ClearCharacter();
            if (who == null)
                continue;
            position.Await(who);
            // The screen manager's routines go on when this screen is closed.
            figures.Add(UIManager.Instance.StartRoutine(CoCreateFigure(who, leaderId == who.ServerId, i, () => load == loadCount)));
            position.SetMulligan(firstCards.Contains(who.UniqueId));
        }
        for (var i = 0; i < SupportPositions.Length; i++)
        {
            var position = SupportPositions[i];
            position.ClearCharacter();
            position.SetCharacter(support(i));
            // Read back from the place after setting it; with no student there the pattern fails
            // and the mark is cleared.
            position.SetMulligan(position.Character is CharacterObject who && firstCards.Contains(who.UniqueId));
        }
        foreach (var figure in figures)
            yield return figure;
        if (load == loadCount)
            done();
    }

    /// <summary>The figure takes its place a moment later, when its clothes hang.</summary>
    private IEnumerator CoCreateFigure(CharacterObject character, bool isLeader, int index, Func<bool> isWanted)
    {
        var load = new Answer<Template?>(done => ResourceService.LoadAsync(CharacterEchelon.AddressOf(character), done));
        yield return load;
        // Without a model the place is emptied, but only for the current load; otherwise it would
        // wipe out a student of the newer team.
        if (load.Value == null)
        {
            if (this != null && isWanted())
                Positions[index].SetCharacter(null);
            yield break;
        }
        // The routine runs on the screen manager and can outlive this object. No figure has been
        // made yet, so the loaded asset is released here.
        if (this == null || !isWanted() || !ActiveAndEnabled)
        {
            ResourceService.Release(CharacterEchelon.AddressOf(character));
            yield break;
        }
        var figure = load.Value.Create(Positions[index].CharacterPos.Transform);
        var model = SetEditMode(figure, SceneObject.Layer);
        model.Initialize(this, character, isLeader);
        model.InitAnimation();
        figure.Transform.LocalPosition = outOfSight;
        yield return new WaitRealSeconds(PlacingSeconds);
        // Screen and model are checked again because either may have been destroyed during the
        // wait.
        if (this == null || model == null)
            yield break;
        // A figure that was overtaken during the wait was never handed to a place, so it has to be
        // destroyed here.
        if (isWanted())
            Positions[index].SetCharacter(model);
        else
            Destroy(model.SceneObject);
    }

    /// <summary>Makes a figure of the battle one that stands among the interface and can be touched.</summary>
    private static CharacterEchelon SetEditMode(SceneObject figure, int layer)
    {
        // Removed at once, so that it is gone before CharacterEchelon is added to the same figure.
        if (figure.GetComponent<CharacterVisual>() is CharacterVisual visual)
            DestroyNow(visual);
        figure.SetLayerOfTree(layer);
        figure.Transform.LocalEuler = new Vector3(0, 180, 0);
        // Multiplies the scale that the template brings, so differences in size between figures
        // remain.
        figure.Transform.LocalScale *= FigureScale;
        var sizes = ConstData.CommonData;
        var area = figure.AddComponent<TouchArea>();
        area.FitsWidget = false;
        area.IsScenery = true;
        // The table holds whole numbers in ten-thousandths: 10000 becomes 1 unit.
        area.Center = new Vector2(sizes.FormationCollider03OffsetX, sizes.FormationCollider03OffsetY) * ToUnits;
        area.Size = new Vector2(sizes.FormationCollider03SizeX, sizes.FormationCollider03SizeY) * ToUnits;
        return figure.AddComponent<CharacterEchelon>();
    }

    /// <summary>Two views of one team would stand half over one another.</summary>
    public void ShowFigures(bool areShown)
    {
        foreach (var position in Positions)
            position.CharacterPos.SetActive(areShown);
    }

    // What is asked of the team.

    public bool IsMainEmpty => Array.TrueForAll(Positions, static position => position.Occupant == null);

    public bool IsSupportEmpty => Array.TrueForAll(SupportPositions, static position => position.Occupant == null);

    public bool IsAllEmpty => IsMainEmpty && IsSupportEmpty;

    public bool isDragging => Array.Exists(Positions, static position => position.Character is { IsDrag: true });

    /// <summary>
    /// Lets a figure find out whether a different one is being dragged; its own drag doesn't count.
    /// </summary>
    public bool isOtherCharacterDragging(CharacterEchelon character) =>
        Array.Exists(Positions, position => position.Character is { IsDrag: true } other && other != character);

    /// <summary>
    /// Compares distances on the screen, not in the scene, so depth has no influence. Squared
    /// distances give the same order, and on a tie the earlier place wins. Positions must not be
    /// empty, or the result is null.
    /// </summary>
    public TeamPosition GetClosestTeamPosition(Vector3 point)
    {
        var at = InterfaceRoot.WorldToScreen(point);
        return Positions.MinBy(position =>
            Vector2.DistanceSquared(at, InterfaceRoot.WorldToScreen(position.CharacterPos.Transform.Position)))!;
    }

    public bool IsFromUIContainsAssist => FormationStage.HasAssists(FromUI);

    /// <summary>
    /// Null away from the map or without a running task. The two questions below compare with true,
    /// so null becomes false there.
    /// </summary>
    private CampaignMainStageSaveDB? Map => FormationStage.IsOnMap(FromUI) ? CampaignTask.ActivatedTask?.MainStageSave : null;

    public bool IsDeployedEchelon => Map?.IsDeployedEchelon(EchelonEntityId) == true;

    public bool IsReady(long serverId) => Map?.GetDeployedServerIdList().Contains(serverId) == true;

    public bool IsUsing(long serverId) => IsFromUIContainsAssist && DisableCharacters.Contains(serverId);

    /// <summary>
    /// In a story, ids of 0 or less pass, and so does everyone when no guest list is set. In a
    /// world raid an empty set admits all, just as null does, and a lent team is not checked.
    /// </summary>
    public bool IsForbiddenCharacter(CharacterObject character) => FromUI switch
    {
        UIFormation.From.StoryStrategy => character.ServerId > 0 && FormationStage.StoryGuests is HashSet<long> guests
            && !guests.Contains(character.UniqueId),
        UIFormation.From.WorldRaid => AvailableCharacterIds is { Count: > 0 } admitted && !IsFixedEchelon
            && !admitted.Contains(character.UniqueId),
        _ => false,
    };

    public void RefreshCharacterTag()
    {
        foreach (var position in AllPositions)
            position.RefreshTag();
    }

    /// <summary>A story may be about few; the others step back.</summary>
    public void FilterForbiddenCharacters()
    {
        if (FromUI != UIFormation.From.StoryStrategy || !Init)
            return;
        // Made into an array before anything is cleared: ClearCharacter changes the occupants that
        // the query reads.
        var forbidden = AllPositions.Where(position => position.Occupant is CharacterObject who && IsForbiddenCharacter(who)).ToArray();
        if (forbidden.Length == 0)
            return;
        foreach (var position in forbidden)
            position.ClearCharacter();
        UIManager.Instance.StartRoutine(Save());
        UIFormation.Toast("Story_FormationPreset_Contains_BanCharacter");
    }
}
