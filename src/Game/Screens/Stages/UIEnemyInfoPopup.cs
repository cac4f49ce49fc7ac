/*
 * Lists the enemies that a stage's grounds can bring up, five to a line. A SetData overload turns
 * its kind of stage into a name, a topography and ground ids, and the private SetData stores the
 * ids and sets groundLoaded. After opening, LoadAndSet waits for that flag, collects the enemies
 * through FindEnemies and hands them in lines to the scroll view, whose elements fill their slots.
 * Data may therefore arrive before or after the popup opens.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The enemies of a stage, before the player chooses a team against them.</summary>
public sealed class UIEnemyInfoPopup : UIBase
{
    /// <summary>
    /// Lines are padded to this length, so UIEnemyInfoLine must not have more slots than this.
    /// </summary>
    private const int columnCount = 5;

    [Bind] public EnemyInfoScrollViewController EnemyInfoScrollView = null!;
    [Bind] public Label StageNameLabel = null!;
    [Bind] public Sprite TopographyIcon = null!;
    [Bind(Optional = true)] public ZorvButton? AdvantageButton;

    private readonly List<long> GroundIds = [];
    /// <summary>
    /// Tells a popup without data yet from one whose stage has no grounds, where the list would
    /// simply be empty.
    /// </summary>
    private bool groundLoaded;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        AdvantageButton?.onClick.Add(OnClickAdvantage);
    }

    public void OnClickAdvantage() => UIManager.Instance.OpenAsync<UIAdvantageIndexPopup>();

    // What is looked at.

    public void SetData(CampaignStageInfo stage) => SetData(stage.GetStageName(), stage.StageTopography,
        stage.ContentType is ContentType.CampaignMainStage or ContentType.EventContentMainStage or ContentType.StoryStrategyStage
            ? GroundsOf(stage.HexaTileMap) : [stage.GroundId]);

    public void SetData(WeekDungeonExcel stage) =>
        SetData(UIService.GetWeekDungeonStageName(stage), stage.StageTopography, [stage.GroundId]);

    public void SetData(SchoolDungeonStageExcel stage) =>
        SetData(UIService.GetSchoolDungeonStageName(stage), stage.StageTopography, [stage.GroundId]);

    /// <summary>Some episodes are played on a map, with enemies of its own.</summary>
    public void SetData(ScenarioModeExcel episode)
    {
        // With a map, the name and grounds are taken from the map's stage instead of the episode.
        if (DataManager.Need<ScenarioData>().TryGetStoryStrategyStageInfo(episode.StrategyId, out var map))
            SetData(map!);
        else
            SetData(ScreenLooks.Localize(DataManager.Need<ScenarioModeData>().GetEpisodeLocalizeKey(episode.ModeId)), episode.StageTopography,
                [episode.GroundId]);
    }

    /// <summary>
    /// There is no topography to pass, so it is taken from the ground.
    /// </summary>
    public void SetData(TimeAttackDungeonGeasInfo geas) =>
        SetData(DataManager.Need<LocalizeEtcData>().GetName(geas.LocalizeEtcKey), null, [geas.GroundId]);

    /// <summary>The tile is the one that was chosen on the map last.</summary>
    public void SetData(ConquestUnitExcel unit)
    {
        // The unit itself brings no name, so the tile gives it, or an empty text if no tile was
        // chosen.
        var tile = ZorvAccount.Instance.ConquestContentObject.CurrentTileExcelCache;
        SetData(tile.IsEmpty ? "" : ScreenLooks.Localize(tile.TileNameLocalize),
            DataManager.Need<GroundData>().TryGetValue(unit.GroundId, out var ground) ? ground.StageTopography : unit.StageTopography,
            [unit.GroundId]);
    }

    private void SetData(string name, StageTopography? topography, IEnumerable<long> grounds)
    {
        ClearEnemyInfoScroll();
        StageNameLabel.Text = name;
        GroundIds.Clear();
        // Several units may share a ground; each ground needs to be read only once.
        GroundIds.AddRange(grounds.Distinct());
        groundLoaded = true;
        // Only the first ground is asked, and only if the caller gave no topography. If none is
        // found, the icon stays as it is.
        if (topography is null && GroundIds is [var id, ..] && DataManager.Need<GroundData>().TryGetValue(id, out var ground))
            topography = ground.StageTopography;
        if (topography is StageTopography place)
            UIService.SetUISprite(TopographyIcon, UIService.GetStageTopographyIconSpriteName(place) ?? "");
    }

    /// <summary>Every unit on the map is a battle of its own. One that no table knows is passed over.</summary>
    private static IEnumerable<long> GroundsOf(HexaTileMap? map)
    {
        // A stage without a map gives no grounds, and the list stays empty.
        foreach (var unit in map?.hexaUnitList ?? [])
            if (DataManager.Need<CampaignData>().TryGetUnit(unit.Id, out var row))
                yield return row.GroundId;
    }

    // The list.

    private void ClearEnemyInfoScroll()
    {
        EnemyInfoScrollView.ClearItems();
        EnemyInfoScrollView.SceneObject.SetActive(false);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        StartRoutine(LoadAndSet());
    }

    private IEnumerator LoadAndSet()
    {
        // SetData may come later than the opening, so this waits frame by frame until it has run.
        while (!groundLoaded)
            yield return null;
        ClearEnemyInfoScroll();
        var enemies = FindEnemies(GroundIds);
        EnemyInfoScrollView.SceneObject.SetActive(true);
        // The last line is filled up with empty rows: 7 enemies make two lines, the second with 2
        // enemies and 3 empty places.
        EnemyInfoScrollView.AddItems(enemies.Chunk(columnCount)
            .Select(static line => line.Concat(new CharacterExcel[columnCount - line.Length]).ToArray()));
        EnemyInfoScrollView.ResetScroll();
    }

    /// <summary>Each once, the strongest kind first.</summary>
    public static CharacterExcel[] FindEnemies(IEnumerable<long> grounds)
    {
        // Keyed by character id, so an enemy that appears on several grounds is listed once.
        var (characters, found) = (DataManager.Need<CharacterData>(), new Dictionary<long, CharacterExcel>());
        foreach (var id in grounds)
        {
            // Grounds that are unknown or name no stage file have nothing to read and are passed
            // over.
            if (!DataManager.Need<GroundData>().TryGetValue(id, out var ground) || ground.StageFileNameLength == 0)
                continue;
            var stage = GroundFactory.ParseStage(TableService.Load("RawData/Ground/Stage/" + ground.StageFileName(0), ".json"));
            // The names of the characters in battle are taken from the list of things to preload
            // for the stage, under "Tactic".
            if (GroundFactory.MakePreloadTable(stage).GetValueOrDefault("Tactic") is not List<string> names)
                continue;
            // Names without a character row are dropped, and so are characters whose row says not
            // to display them.
            foreach (var name in names)
                if (!string.IsNullOrEmpty(name) && characters.TryGetCharacterData(name, out var row) && row.DisplayEnemyInfo)
                    found.TryAdd(row.Id, row);
        }
        // The number of the entity type decides first; the id settles ties, so that the order is
        // the same at each opening.
        return [.. found.Values.OrderByDescending(static row => (int)row.TacticEntityType).ThenBy(static row => row.Id)];
    }

    public override void Sample() => SetData(DataManager.Need<CampaignData>().GetStageInfo(1011106)!);
}

public sealed class EnemyInfoScrollViewController : ScrollViewController<CharacterExcel[]>;

/// <summary>Five enemies beside one another; the last line may have fewer.</summary>
public sealed class UIEnemyInfoLine : ScrollViewElement<CharacterExcel[]>
{
    [Bind] public UIEnemyInfoSlot[] Slots = [];

    public override void SetData(CharacterExcel[] item)
    {
        for (var i = 0; i < Slots.Length; i++)
        {
            // Slots are hidden as well as shown, because a line may be used again for another row
            // of enemies.
            Slots[i].SceneObject.SetActive(!item[i].IsEmpty);
            if (!item[i].IsEmpty)
                Slots[i].Initliaze(item[i]);
        }
    }
}

public sealed class UIEnemyInfoSlot : Behaviour
{
    [Bind] public Label NameLabel = null!;
    [Bind] public SceneObject BossIcon = null!, EliteIcon = null!;
    [Bind] public Picture Texture = null!;
    [Bind(Optional = true)] public Picture? SquadTypeTexure;
    [Bind] public Sprite BulletTypeBG = null!, ArmorTypeBG = null!;
    [Bind] public Label BulletType = null!, ArmorType = null!;

    public void Initliaze(CharacterExcel row)
    {
        NameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, row.Id);
        // At most one of the two icons shows, since a character has a single entity type; other
        // types show neither.
        BossIcon.SetActive(row.TacticEntityType == TacticEntityType.Champion);
        EliteIcon.SetActive(row.TacticEntityType == TacticEntityType.Elite);
        UIService.SetInformationParcelTexture(Texture, row.InformationPacel);
        UIService.SetSquadTypeTexture(SquadTypeTexure, row.SquadType);
        (BulletTypeBG.Color, BulletType.Text) = UIService.GetBulletTypeColorAndName(row.BulletType);
        (ArmorTypeBG.Color, ArmorType.Text) = UIService.GetArmorTypeColorAndName(row.ArmorType);
    }
}
