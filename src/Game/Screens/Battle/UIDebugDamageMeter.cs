/*
 * Ranks the fighters of the player's side by damage dealt, damage taken or healing, and shows how
 * fast skill cost regenerates. Initialized keeps the battle's group and frame rate and starts
 * CoLoad, which makes one row for each hero and supporter. Three buttons cycle the filters that
 * Update reads. Each frame Update recalculates every row's value from its summary through
 * Calculate, sorts the rows and has them redraw, so a changed filter takes effect without a
 * reload.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>
/// For developers of battles: what each fighter did, took or healed, by what, and how fast skills are paid for. `./play --battle STAGE
/// --meter` opens it.
/// </summary>
public sealed class UIDebugDamageMeter : UIBase
{
    /// <summary>
    /// Max is no choice but the count of those before it, by which the selectors wrap; it has to
    /// stay last in each of these enums.
    /// </summary>
    public enum Damage { Damage, Damaged, Heal, Max }

    public enum Target { All, Obstacle, Character, Max }

    /// <summary>From `Ex` on as the battle's log counts them.</summary>
    public enum Path { All, Normal, Ex, Public, Passive, ExtraPassive, Max }

    [Bind] public ZorvButton damageSelector = null!, targetSelector = null!, pathSelector = null!;
    [Bind] public Grid grid = null!;
    [Bind] public UIDebugDamageProgress progress = null!;
    [Bind] public Label regenCost = null!;

    private readonly List<UIDebugDamageProgress> progressList = [];
    private PlayerGroup? playerGroup;
    private Damage damage;
    private Target targetType;
    private Path pathType;
    private int framePerSec;

    public override bool HasBGM => false;

    public override bool IsFloating => true;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        progress.SceneObject.SetActive(false);
        damageSelector.onClick.Add(OnClickDamageSelector);
        targetSelector.onClick.Add(OnClickTargetSelector);
        pathSelector.onClick.Add(OnClickPathSelector);
    }

    public void Initialized(Battle battle)
    {
        // If the group is of another type this is null, and Update then leaves the cost label
        // alone while the rows still work.
        playerGroup = battle.PlayerGroup as PlayerGroup;
        framePerSec = battle.GameTime.FramePerSecond;
        ShowChoices();
        UIManager.Instance.StartRoutine(CoLoad(battle));
    }

    public void OnClickDamageSelector()
    {
        // Steps to the next choice and wraps before Max: from Heal, (2 + 1) % 3 gives 0, which is
        // Damage again. The other two selectors do the same with their own Max.
        damage = (Damage)(((int)damage + 1) % (int)Damage.Max);
        ShowChoices();
    }

    public void OnClickTargetSelector()
    {
        targetType = (Target)(((int)targetType + 1) % (int)Target.Max);
        ShowChoices();
    }

    public void OnClickPathSelector()
    {
        pathType = (Path)(((int)pathType + 1) % (int)Path.Max);
        ShowChoices();
    }

    private void ShowChoices()
    {
        damageSelector.SetButtonLabel($"{damage}");
        targetSelector.SetButtonLabel($"{targetType}");
        pathSelector.SetButtonLabel($"{pathType}");
    }

    private IEnumerator CoLoad(Battle battle)
    {
        foreach (var row in progressList)
            Destroy(row.SceneObject);
        // The list is emptied before the wait, so that an Update in between doesn't touch rows
        // already destroyed.
        progressList.Clear();
        yield return WaitEndOfFrame.Instance;
        // The meter may have been closed during the wait, and a battle without a summary for this
        // group gives no rows.
        if (this == null || battle.BattleSummary?.Group01Summary is not GroupSummary team)
            yield break;
        foreach (var member in team.Heroes.Concat(team.Supporters))
        {
            var row = Utility.InstanceWithTemplate(progress, grid.Transform);
            row.SceneObject.SetActive(true);
            row.Set(battle, member);
            progressList.Add(row);
        }
        grid.Reposition();
    }

    protected override void Update()
    {
        if (playerGroup?.PlayerSkillCardManager is PlayerSkillCardManager cards)
        {
            // Turns cost per frame into cost per second, multiplied by the fever scale while fever
            // lasts. At 30 frames a second and 0.014 per frame this gives 0.42, and a fever scale
            // of 2 would make it 0.84.
            var rate = (cards.IsFeverTime ? cards.FeverInfo.Scale : 1) * framePerSec * cards.CostPerFrame;
            regenCost.Text = string.Create(CultureInfo.InvariantCulture,
                $"Cost regen speed\r\n{cards.GetCharacterRegenCostSum()} ({Math.Round(rate, 2, MidpointRounding.AwayFromZero)} / sec)");
        }
        if (progressList.Count == 0)
            return;
        // All values are stored before the sort, so that the comparison works on settled figures
        // and Show later prints the same ones.
        foreach (var row in progressList)
            row.Value = Calculate(row.Summary, damage, targetType, pathType);
        progressList.Sort(static (a, b) => b.Value.CompareTo(a.Value));
        for (var i = 0; i < progressList.Count; i++)
            progressList[i].Show(i, progressList.Count);
        grid.Reposition();
    }

    /// <summary>
    /// Picks the summary's query for one combination of filters. The arms are tried from the top,
    /// so within each group the cases for All and Normal must stand before the discard that catches
    /// the other paths.
    /// </summary>
    internal static long Calculate(HeroSummary hero, Damage damage, Target target, Path path)
    {
        // The cast counts only from Ex on. All and Normal have arms of their own that never use
        // source, so their numbers needn't match the log's.
        var source = (BattleLogSourceType)path;
        // For Target.All this says Character, but no arm for All reads it.
        var kind = target == Target.Obstacle ? BattleEntityType.Obstacle : BattleEntityType.Character;
        // Damage taken has no single query for all targets, so that arm calls this method twice
        // and adds the fighter's own share to her cover's. In the cover's arms the target chooses
        // the query, and Character is passed outright in place of kind. The last arm answers 0 for
        // Damage.Max, which the selector never reaches.
        return (damage, target, path) switch
        {
            (Damage.Damage, Target.All, Path.All) => hero.TotalDamageGivenToAll(true),
            (Damage.Damage, Target.All, Path.Normal) => hero.SumNormalDamageGivenToAllBattleEntities(true),
            (Damage.Damage, Target.All, _) => hero.SumDamageGivenToAllBattleEntities(source, true),
            (Damage.Damage, _, Path.All) => hero.SumAllDamageGiven(kind, true),
            (Damage.Damage, _, Path.Normal) => hero.SumNormalDamageGiven(kind, true),
            (Damage.Damage, _, _) => hero.SumGiven(kind, BattleLogCategory.Damage, source, true),
            (Damage.Damaged, Target.All, _) =>
                Calculate(hero, damage, Target.Character, path) + Calculate(hero, damage, Target.Obstacle, path),
            (Damage.Damaged, Target.Character, Path.All) => hero.SumAllDamageTaken(kind, true),
            (Damage.Damaged, Target.Character, Path.Normal) => hero.SumNormalDamageTaken(kind, true),
            (Damage.Damaged, Target.Character, _) => hero.SumTaken(kind, BattleLogCategory.Damage, source, true),
            // What hit the cover that she stood behind.
            (Damage.Damaged, _, Path.All) => hero.SumAllDamageTakenMyObstacle(BattleEntityType.Character, true),
            (Damage.Damaged, _, Path.Normal) => hero.SumNormalDamageTakenMyObstacle(BattleEntityType.Character, true),
            (Damage.Damaged, _, _) => hero.SumTakenMyObstacles(BattleEntityType.Character, BattleLogCategory.Damage, source, true),
            (Damage.Heal, Target.All, Path.All) => hero.TotalHealGivenToAll(true),
            (Damage.Heal, Target.All, Path.Normal) => hero.SumNormalHealGivenToAllBattleEntities(true),
            (Damage.Heal, Target.All, _) => hero.SumHealGivenToAllBattleEntities(source, true),
            (Damage.Heal, _, Path.All) => hero.SumAllHealGiven(kind, true),
            (Damage.Heal, _, Path.Normal) => hero.SumNormalHealGiven(kind, true),
            (Damage.Heal, _, _) => hero.SumGiven(kind, BattleLogCategory.Heal, source, true),
            _ => 0,
        };
    }

    public override void Sample()
    {
        ShowChoices();
        regenCost.Text = "Cost regen speed\r\n4200 (0.42 / sec)";
    }
}

public sealed class UIDebugDamageProgress : Behaviour
{
    [Bind] public Picture Texture = null!;
    [Bind] public Label damageLabel = null!;
    [Bind] public Slider progress = null!;

    public HeroSummary Summary { get; private set; } = null!;

    public long Value { get; set; }

    public void Set(Battle battle, HeroSummary summary)
    {
        Summary = summary;
        // Heroes and supporters are different entity types that both carry a character id. Any
        // other result gives 0, and if no data row is found for the id, the picture stays as the
        // template has it.
        var characterId = battle.FindBattleEntity(summary.BattleEntityId) switch
        {
            Character fighter => fighter.CharacterId,
            SupportActor supporter => supporter.CharacterId,
            _ => 0
        };
        if (DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row))
            UIService.SetCharacterParcelTexture(Texture, row.TextureDir, true);
    }

    /// <summary>The bar tells the rank, not the figure.</summary>
    public void Show(int index, int count)
    {
        SceneObject.Name = (index + 1).ToString(CultureInfo.InvariantCulture);
        // With four rows the bars stand at 1, 0.75, 0.5 and 0.25, so the last is never empty. The
        // cast to float keeps the division from being cut to a whole number.
        progress.Value = 1 - (float)index / count;
        damageLabel.Text = Value.ToString("N0", CultureInfo.InvariantCulture);
    }
}
