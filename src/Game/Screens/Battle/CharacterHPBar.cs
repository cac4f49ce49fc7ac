/*
 * Draws how much life is left to fighters, vehicles, shared objects and arena teams. FloatingHPBar
 * holds what the two bars over a head share: Initialize ties a bar to a visual and picks its
 * colour, then UpdateWidget reads the fighter, sets the sliders and NeedToUnload, and ends with
 * CheckForUnloading. ObjectHPBar and ArenaTeamHPBar refresh themselves in Update and LateUpdate
 * instead, from a list of visuals and from a CharacterGroup. BossLevelWidget only places a label
 * at the height of the fighter's bar.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What both bars over somebody's head have in common: strength, shield, and whose side she is on.</summary>
public abstract class FloatingHPBar : HPWidgetBase
{
    [Bind] public Slider hpBarSlider = null!;
    [Bind(Optional = true)] public Slider? shieldBarSlider;

    /// <summary>One is seen: the own side's, or that of the enemy's armour.</summary>
    [Bind(Optional = true)]
    public Sprite? foreGroundHpBarEnemyHuman, foreGroundHpBarEnemyMechanic, foreGroundHpBarEnemyTerror,
        foreGroundHpBarEnemyNormal, foreGroundHpBarEnemyElastic, foreGroundHpBarAlly;

    /// <summary>Around the bars of the player's side.</summary>
    [Bind(Optional = true)] public SceneObject? allyRim;

    /// <summary>
    /// Null without a visual. The helpers below use it without a check, so whoever calls them must
    /// know that a fighter is there, as UpdateWidget makes sure.
    /// </summary>
    protected Character? Fighter => Visual != null ? Visual.Character : null;

    protected override void InitPositionSystem()
    {
        var row = DataManager.Need<CharacterData>().GetCharacterData(Fighter!.CharacterId);
        WorldPositionOffset = new(0, row.HpBarHeight, 0);
        if (GetComponent<FloatingUIPositionComponent>() is not FloatingUIPositionComponent follower)
            return;
        // Target and offset are set before ResetPosition, so that the reset works with this
        // fighter's values and not with those of an earlier one.
        follower.Target = FloaterTransform;
        follower.WorldPositionOffset = WorldPositionOffset;
        follower.ResetPosition();
    }

    protected void SetColor()
    {
        Sprite?[] all = [foreGroundHpBarAlly, foreGroundHpBarEnemyHuman, foreGroundHpBarEnemyMechanic, foreGroundHpBarEnemyTerror,
            foreGroundHpBarEnemyNormal, foreGroundHpBarEnemyElastic];
        // The side goes before the armour: Group01 gets the ally's fill whatever it wears.
        var shown = Fighter!.GroupTag == GroupTag.Group01 ? foreGroundHpBarAlly : Fighter.ArmorType switch
        {
            ArmorType.LightArmor => foreGroundHpBarEnemyHuman,
            ArmorType.HeavyArmor => foreGroundHpBarEnemyMechanic,
            ArmorType.Unarmed => foreGroundHpBarEnemyTerror,
            ArmorType.Normal => foreGroundHpBarEnemyNormal,
            ArmorType.ElasticArmor => foreGroundHpBarEnemyElastic,
            _ => null,
        };
        // Without a fill for this armour, or with one that is not bound, the colours and the
        // slider stay as they were.
        if (shown == null)
            return;
        foreach (var fill in all)
            if (fill != null)
                fill.SceneObject.SetActive(fill == shown);
        // The slider must drive the fill that was just made visible, or its value would move a
        // hidden one.
        hpBarSlider.Foreground = shown;
        allyRim?.SetActive(shown == foreGroundHpBarAlly);
    }

    protected void SetHpBarSlider()
    {
        var rate = Fighter!.HitPointRate.ToFloat();
        hpBarSlider.Value = rate;
        // Three conditions together: a fighter with CanSurvive set keeps the bar even at zero hit
        // points.
        NeedToUnload = !Fighter.CanSurvive && Fighter.HitPoint <= 0 && rate <= 0;
    }

    protected void SetShieldHpBarSlider()
    {
        if (shieldBarSlider == null)
            return;
        var shield = Fighter!.CurrentShield;
        // The test "is not null" binds tighter than "!=", so this compares two truths: whether the
        // slider is on and whether there is a shield. SetActive is called only when they differ.
        if (shieldBarSlider.SceneObject.ActiveSelf != shield is not null)
            shieldBarSlider.SceneObject.SetActive(shield is not null);
        // The cast keeps the fraction: 30 of 40 gives 0.75, where whole numbers would give 0. A
        // shield with a maximum of 0 shows an empty bar instead of dividing by it.
        if (shield is not null)
            shieldBarSlider.Value = shield.MaxHP > 0 ? shield.CurrentHP / (float)shield.MaxHP : 0;
    }
}

public class CharacterHPBar : FloatingHPBar
{
    private const string CombatIconShelter = "Combat_Icon_Shelter_Ally", CombatIconCover = "Combat_Icon_Cover_Ally";

    /// <summary>Seconds for which the bar of an unhurt student stays, and in which it then fades.</summary>
    private const float RestTime = 1.5f, FadeTime = 0.5f;

    /// <summary>Of the sign for cover, beside the bar.</summary>
    private const float CoverPlace = -112;

    [Bind(Optional = true)] public Sprite? eliteIcon, bossIcon, obstacleStatusIcon;

    private float unhurtTime;

    public override void Initialize(CharacterVisual visual, UIHPBar parent)
    {
        base.Initialize(visual, parent);
        unhurtTime = 0;
        SetHpBarSlider();
        SetFormationIcon();
        SetColor();
        // With null the sign for cover is hidden until an obstacle is reported.
        SetObstacleCoverStatus(null);
        SceneObject.SetActive(false);
        // Not for a single picture where it was before.
        UIManager.Instance.StartRoutine(ShowAtEndOfFrame(visual));
    }

    /// <summary>
    /// Waits for the end of the frame, then shows the bar only if it still belongs to the visual it
    /// was started for; in the meantime it may have been initialized for another. UIManager runs
    /// the routine, as the bar itself is inactive by then.
    /// </summary>
    private IEnumerator ShowAtEndOfFrame(CharacterVisual visual)
    {
        yield return WaitEndOfFrame.Instance;
        // A visual destroyed by then equals null, which the bar's own may be by now.
        if (this == null || visual == null || Visual != visual)
            yield break;
        GetComponent<FloatingUIPositionComponent>()?.ResetPosition();
        SceneObject.SetActive(true);
    }

    public void UpdateWidget()
    {
        if (Fighter is null)
            return;
        // Goes before CheckForUnloading, because it decides NeedToUnload anew from the hit points
        // of the moment.
        SetHpBarSlider();
        SetShieldHpBarSlider();
        FadeUnhurt();
        CheckForUnloading();
    }

    /// <summary>A full bar tells nothing about a student, and her face lies below it. The first hit brings it back.</summary>
    private void FadeUnhurt()
    {
        // For anyone but a student the time stays 0, so the bar never fades.
        var isUnhurt = Fighter!.TacticEntityType == TacticEntityType.Student && Fighter.HitPoint >= Fighter.MaxHitPoint;
        unhurtTime = isUnhurt ? unhurtTime + Time.Delta : 0;
        // Full until 1.5 seconds, half at 1.75, gone from 2 seconds on. The clamp keeps the
        // negative values before 1.5 seconds at full strength.
        var alpha = 1 - Math.Clamp((unhurtTime - RestTime) / FadeTime, 0, 1);
        hpBarSlider.GetComponent<Widget>()!.Alpha = alpha;
        // What covers her is told beside the bar, and without one above her head.
        if (obstacleStatusIcon != null)
            obstacleStatusIcon.Transform.LocalPosition = obstacleStatusIcon.Transform.LocalPosition with { X = CoverPlace * alpha };
    }

    private void SetFormationIcon()
    {
        // An NPC is treated as having no rank, so neither icon shows, even if its type is a boss
        // or an elite.
        var type = Fighter!.IsNPC ? TacticEntityType.None : Fighter.TacticEntityType;
        bossIcon?.SceneObject.SetActive(type is TacticEntityType.Boss or TacticEntityType.Champion);
        eliteIcon?.SceneObject.SetActive(type == TacticEntityType.Elite);
    }

    public void SetObstacleCoverStatus(GroundObstacle? obstacle)
    {
        if (obstacleStatusIcon == null)
            return;
        // Standing near is not enough: the obstacle must be whole and occupied by this very
        // fighter. Null hides the sign.
        var isCovered = obstacle is { IsDestroyed: false } && Fighter is Character fighter
            && obstacle.IsObstacleOccupiedByCharacter(fighter);
        obstacleStatusIcon.SceneObject.SetActive(isCovered);
        if (isCovered)
            obstacleStatusIcon.SpriteName = obstacle!.ObstacleCoverType == ObstacleCoverType.Cover ? CombatIconCover : CombatIconShelter;
    }

    /// <summary>
    /// Fills a bar with made-up values and needs no fighter. Indexes 0 to 2 are allies, higher ones
    /// enemies; index 3 stands at X 120 and Y 80 with 0.58 of its life and the sign for cover.
    /// </summary>
    internal void Sample(int index)
    {
        SceneObject.SetActive(true);
        Transform.LocalPosition = new(-900 + index * 340, index % 2 * 160 - 80, 0);
        var isAlly = index < 3;
        foreGroundHpBarAlly?.SceneObject.SetActive(isAlly);
        foreGroundHpBarEnemyHuman?.SceneObject.SetActive(!isAlly);
        hpBarSlider.Foreground = isAlly ? foreGroundHpBarAlly : foreGroundHpBarEnemyHuman;
        allyRim?.SetActive(isAlly);
        hpBarSlider.Value = 1 - index * 0.14f;
        if (shieldBarSlider != null)
        {
            shieldBarSlider.SceneObject.SetActive(index == 1);
            shieldBarSlider.Value = 0.6f;
        }
        obstacleStatusIcon?.SceneObject.SetActive(index % 3 == 0);
    }
}

/// <summary>That of a vehicle, which leaves when its time is over.</summary>
public sealed class TacticSupportSystemHPBar : FloatingHPBar
{
    [Bind(Optional = true)] public Slider? timeBarSlider;

    private float supportTimeMax;

    public override void Initialize(CharacterVisual visual, UIHPBar parent)
    {
        base.Initialize(visual, parent);
        UnloadDelay = 0;
        // The time left at this moment counts as the whole, so the time bar starts full. A fighter
        // that is not a TSSCharacter gives 0.
        supportTimeMax = (Fighter as TSSCharacter)?.SummonDurationRemained ?? 0;
        SetColor();
        SetHpBarSlider();
        SceneObject.SetActive(true);
    }

    public void UpdateWidget()
    {
        if (Fighter is not TSSCharacter vehicle)
            return;
        SetHpBarSlider();
        var left = supportTimeMax > 0 ? vehicle.SummonDurationRemained / supportTimeMax : 0;
        if (timeBarSlider != null)
            timeBarSlider.Value = left;
        // Replaces what SetHpBarSlider has just set, so it must come after it: time alone decides
        // for a vehicle. With 30 at the start and 12 left the share is 0.4 and the bar stays; a
        // whole of 0 gives 0 and lets it go.
        NeedToUnload = left <= 0;
        SetShieldHpBarSlider();
        CheckForUnloading();
    }
}

/// <summary>One bar for things that are defended or destroyed together, the first of them that still stands.</summary>
public sealed class ObjectHPBar : Behaviour
{
    [Bind] public Slider hpBarSlider = null!;
    [Bind(Optional = true)] public Picture? battleEntityIcon;
    [Bind(Optional = true)] public Label? battleEntityName;

    private readonly List<CharacterVisual> characterList = [];

    public CharacterVisual? CurrentCharacter { get; private set; }

    public void AddToShow(CharacterVisual character)
    {
        characterList.Add(character);
        // An empty list has switched the object off; this call switches it on again and fills it
        // at once.
        Update();
    }

    protected override void Update()
    {
        // Drops visuals that are destroyed, whose fighter is dead or without a battle, or whom the
        // battle no longer finds. What stays has a living fighter, which the lines below rely on.
        characterList.RemoveAll(static visual => visual == null
            || visual.Character is not { Alive: true, BattleCache: Battle battle } fighter
            || battle.FindCharacter(fighter.EntityId) is null);
        SceneObject.SetActive(characterList.Count > 0);
        if (characterList.Count == 0)
        {
            CurrentCharacter = null;
            return;
        }
        // Icon and name are looked up only when the first in the list changes; the life is read
        // each time.
        if (CurrentCharacter != characterList[0])
        {
            CurrentCharacter = characterList[0];
            var row = DataManager.Need<CharacterData>().GetCharacterData(CurrentCharacter.Character!.CharacterId);
            battleEntityIcon?.SetTexture(row.TextureBoss, null);
            if (battleEntityName != null)
                battleEntityName.Text = DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeEtcId);
        }
        hpBarSlider.Value = CurrentCharacter.Character!.HitPointRate.ToFloat();
    }
}

/// <summary>How two teams stand against each other.</summary>
public sealed class ArenaHPBar : Behaviour
{
    [Bind] public ArenaTeamHPBar playerHPBar = null!;
    [Bind] public ArenaTeamHPBar enemyHPBar = null!;

    private DepthGroup? depths;

    public void Initialize()
    {
        var battle = TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle;
        // Without a battle the comparison is false, so the bars are hidden then as well.
        SceneObject.SetActive(battle?.BattleType == BattleTypes.Arena);
        if (battle?.BattleType != BattleTypes.Arena)
            return;
        playerHPBar.SetData(battle.PlayerGroup, battle.Setting.LeftTeam?.ArenaSetting?.TeamLevel ?? 0,
            battle.Setting.LeftTeam?.TeamName ?? "");
        enemyHPBar.SetData(battle.EnemyGroup, battle.Setting.RightTeam?.ArenaSetting?.TeamLevel ?? 0,
            battle.Setting.RightTeam?.TeamName ?? "");
    }

    public void UpdateDepth(int bias) => (depths ??= new DepthGroup(SceneObject)).Move(bias);
}

public sealed class ArenaTeamHPBar : Behaviour
{
    [Bind] public Slider hpBarSlider = null!;
    [Bind(Optional = true)] public Label? levelLabel, nameLabel;

    private CharacterGroup? myGroup;

    public void SetData(CharacterGroup characterGroup, long level, string name)
    {
        myGroup = characterGroup;
        if (levelLabel != null)
            levelLabel.Text = string.Format(DataManager.Need<LocalizeData>().GetText("UI_Common_Level"), level);
        if (nameLabel != null)
            nameLabel.Text = name;
        // Sets the slider right away, so it does not show an old value until the next LateUpdate.
        LateUpdate();
    }

    /// <summary>Only students count.</summary>
    protected override void LateUpdate()
    {
        if (myGroup is null)
            return;
        // The whole comes from ActiveCharacters and the rest from AliveCharacters, so a fallen
        // student who is still active pulls the bar down. Two active students of 1000 each, one
        // fallen and one at 500, give 500 of 2000, or 0.25. Without students the bar is empty.
        var (full, current) = (0L, 0L);
        foreach (var member in myGroup.ActiveCharacters)
            if (member.TacticEntityType == TacticEntityType.Student)
                full += member.MaxHitPoint;
        foreach (var member in myGroup.AliveCharacters)
            if (member.TacticEntityType == TacticEntityType.Student)
                current += member.HitPoint;
        hpBarSlider.Value = full > 0 ? Math.Clamp(current / (float)full, 0, 1) : 0;
    }
}

/// <summary>How strong the target of a hunt is, over her own bar.</summary>
public sealed class BossLevelWidget : Behaviour
{
    [Bind] public Label levelLabel = null!;

    public void SetLevel(string level) => levelLabel.Text = level;

    /// <summary>
    /// The target's visual must have its fighter by now, since the height is read from that
    /// character's row.
    /// </summary>
    public void StandOver(CharacterVisual target)
    {
        if (GetComponent<FloatingUIPositionComponent>() is not FloatingUIPositionComponent follower)
            return;
        follower.Target = target.Floater;
        follower.WorldPositionOffset =
            new(0, DataManager.Need<CharacterData>().GetCharacterData(target.Character!.CharacterId).HpBarHeight, 0);
        follower.ResetPosition();
    }
}
