/*
 * Shows the aiming guide of one skill card in the scene and marks the units and covers that it
 * would reach. CreateSkillGuide loads the template, Init builds one process for the main entity
 * and one for each other highlighted entity of the timeline, and only then does the callback
 * receive the guide. SkillBulletTimeProcess drives it through Active and UpdatePosition. An update
 * lets the main process place the guide, then asks the processes for their targets and sets the
 * highlights. The processes read the shared aim and place back from here, so placing has to come
 * before asking.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Shows where an aimed skill will strike, how far it reaches and what it will meet. It reads the battle and never changes it.
/// </summary>
public sealed class SkillGuide : Behaviour
{
    private const string Folder = "SkillRange/", UsualGuide = "DefaultTargetSkillRange", Indicator = "SkillRange_Indicator";

    /// <summary>Squared, in metres: the aim has not moved.</summary>
    private const float SamePlace = 0.0001f;

    /// <summary>Where a guide stands that was never placed.</summary>
    public static readonly Vec3 InvalidPosition = new(10000, 10000, 10000);

    private readonly PseudoRandom chance = new(1);
    /// <summary>
    /// Set by Init, not by a constructor, so it is still null if the object is destroyed before
    /// that.
    /// </summary>
    private SkillBulletTimeProcess skillBulletTimeProcessor = null!;
    private BulletType bulletType;
    /// <summary>
    /// The last aim handed to UpdatePosition, which may differ from where the guide stands.
    /// </summary>
    private Vec3 aimed = InvalidPosition;
    private int shownFrame = -1;

    public NewSkillActionData SkillActionData { get; private set; } = null!;

    public SkillCard SkillCard { get; private set; } = null!;

    /// <summary>Whose skill it is.</summary>
    public BattleEntity Executer { get; private set; } = null!;

    public Battle Battle => skillBulletTimeProcessor.Battle;

    /// <summary>
    /// Forces the next UpdatePosition to do its work. True before the first one and again after the
    /// guide was hidden, since hiding removes the marks.
    /// </summary>
    public bool Dirty { get; private set; } = true;

    /// <summary>Stands by itself, since the guide goes with the finger.</summary>
    public SceneObject? SkillRangeIndicator { get; private set; }

    /// <summary>Null for a skill at which nothing is to be aimed.</summary>
    public SkillGuideProcess? MainProcess { get; private set; }

    /// <summary>
    /// The main process comes first if there is one. Only that one is told of a new aim; the others
    /// are just asked for targets.
    /// </summary>
    public List<SkillGuideProcess> ProcessList { get; } = [];

    /// <summary>The last aim that the skill can follow.</summary>
    public Vec3 Input => MainProcess?.ValidInput ?? default;

    public Vec2 Input2D => MathHelper.ConvertToLogic(Input);

    /// <summary>
    /// The battle's plane is the scene's ground, so X and Z are taken and the height is dropped.
    /// </summary>
    public Vec2 Position2D => new(Transform.Position.X, Transform.Position.Z);

    public Vec2 Forward2D => new Vec2(Transform.Forward.X, Transform.Forward.Z).Normalized;

    public bool WasPlaced => Transform.Position != InvalidPosition;

    /// <summary>Where it has stood since the aim could be followed last.</summary>
    public Vec3 PrevPosition { get; internal set; } = InvalidPosition;

    /// <summary>Chance for rules that list targets in a random order: the same at each look, and never the battle's own.</summary>
    internal IPseudoRandomService Chance
    {
        get
        {
            // A sequence that has been drawn from starts over at each read of this property. A
            // search should therefore fetch it once and keep it, because a second read midway
            // would repeat the same draws.
            if (chance.Sequence > 0)
                chance.Reset(1, 0);
            return chance;
        }
    }

    /// <summary>Answers null when there can't be a guide, so that callers don't wait for one.</summary>
    public static void CreateSkillGuide(SkillBulletTimeProcess processor, SkillCard skillCard, BattleEntity executer,
        Action<SkillGuide?> callback)
    {
        // Only characters and support actors have a skill processor here. For others the action
        // stays null, and the callback gets null below.
        var skills = executer switch
        {
            Character character => character.SkillProcessor,
            SupportActor supporter => supporter.SkillProcessor,
            _ => null
        };
        var action = skills?.FindSkillPack(skillCard.SkillId, skillCard.IsFormConversed) is SkillDataPack pack
            ? NewSkillDataRepository.Instance.FindActive(pack.Excel.GroupId) : null;
        if (action == null)
        {
            Log.Error($"The skill {skillCard.ActionName} of {executer.Name} can't be aimed: it has no action.");
            // Called before this method returns, so the caller must be ready for the answer when
            // it makes the call.
            callback(null);
            return;
        }
        // A skill without a guide path of its own, null or empty, uses the usual one.
        var own = VisualEffectDataRepository.Instance.Find(action.SkillId)?.GuidePrefabPath;
        ResourceService.LoadAsync<SceneObject>(Folder + (string.IsNullOrEmpty(own) ? UsualGuide : own), template =>
        {
            if (template == null)
            {
                callback(null);
                return;
            }
            var guide = SceneObject.Instantiate(template).AddComponent<SkillGuide>();
            // Runs before the callback, whose receiver looks at MainProcess to decide whether the
            // card needs an aim.
            guide.Init(processor, skillCard, executer, action);
            callback(guide);
        });
    }

    private void Init(SkillBulletTimeProcess processor, SkillCard skillCard, BattleEntity executer, NewSkillActionData action)
    {
        // Set before the processes are made, since they are given this guide and reach the battle
        // through it.
        skillBulletTimeProcessor = processor;
        SkillCard = skillCard;
        Executer = executer;
        SkillActionData = action;
        bulletType = skillCard.SkillData.Excel.BulletType;
        MainProcess = MakeProcess(skillCard.Action.MainEntityData);
        if (MainProcess != null)
            ProcessList.Add(MainProcess);
        // Only a timeline action brings further entities. The main entity is left out here because
        // it already has its process and would otherwise be asked twice.
        foreach (var entry in (action as TimelineSkillActionData)?.EntityTimeline ?? [])
            if (entry.Entity is { HighlightOption: not HighlightOption.None } entity && entity != skillCard.Action.MainEntityData
                && MakeProcess(entity) is SkillGuideProcess process)
                ProcessList.Add(process);
        // WasPlaced stays false until something moves the guide away from here.
        Transform.Position = InvalidPosition;
        ResourceService.LoadAsync<SceneObject>(Folder + Indicator, template =>
        {
            // The aim may have ended meanwhile.
            if (template == null || this == null)
                return;
            SkillRangeIndicator = SceneObject.Instantiate(template);
            // The range is a radius and the scale a width, hence the 2: a range of 5 metres gives
            // a scale of 10, which fits a template one unit wide.
            SkillRangeIndicator.Transform.LocalScale = new Vector3(2 * MathHelper.ToMeter(skillCard.Action.Range));
            // Placed at once, because an aim at rest in the same battle frame would skip the
            // update that otherwise does it.
            UpdateSkillRangePosition();
        });
    }

    /// <summary>Derived kinds stand before those that they come from.</summary>
    private SkillGuideProcess? MakeProcess(LevelSkillEntityData? entity) => entity switch
    {
        LevelAreaEntityData area => new AreaSkillGuideProcess(this, area),
        LevelAuraEntityData aura => new AuraSkillGuideProcess(this, aura),
        LevelBeamEntityData beam => new BeamSkillGuideProcess(this, beam),
        LevelNontargetProjectileEntityData or LevelFixedFrameNontargetProjectileEntityData =>
            new NonTargetProjectileSkillTargetProcess(this, (ProjectileEntityData)entity),
        LevelExtraHitTargetProjectileEntityData projectile => new ExtraHitTargetProjectileSkillTargetProcess(this, projectile),
        ProjectileEntityData projectile => new TargetProjectileSkillTargetProcess(this, projectile),
        LevelBattleItemEntityData item => new SummonBattleItemSkillTargetProcess(this, item),
        LevelCharacterEntityData character => new SummonCharacterSkillTargetProcess(this, character),
        LevelObstacleEntityData obstacle => new SummonObstacleSkillTargetProcess(this, obstacle),
        LevelRootMotionMoveData move => new RootMotionMoveProcess(this, move),
        LevelTargetSkillEntityData or LevelForceMoveTargetEntityData or LevelTargetAttachedEntityData =>
            new TargetSkillGuideProcess(this, entity),
        _ => null,
    };

    // Each picture.

    /// <summary>Hidden, it marks no target.</summary>
    public void Active(bool active)
    {
        // Only the change from shown to hidden clears the marks; hiding a hidden guide again costs
        // nothing more.
        if (!active && SceneObject.ActiveSelf)
        {
            RemoveMarks();
            Dirty = true;
        }
        SceneObject.SetActive(active);
    }

    /// <summary>An aim that rests is looked at again when the battle has moved on: others walk into it and out of it.</summary>
    public void UpdatePosition(Vec3 position)
    {
        // The guide itself may stand elsewhere, so the aim is compared with the aim.
        if (!Dirty && shownFrame == Battle.CurrentFrame && Vector3.DistanceSquared(position, aimed) <= SamePlace)
            return;
        // Reached when the guide is dirty, the battle has moved to another frame, or the aim has
        // moved by more than a centimetre, as the root of 0.0001 is 0.01.
        aimed = position;
        // Placing comes before the highlights, because the target search goes by the guide's
        // position and input.
        MainProcess?.SetTransform(position);
        UpdateSkillRangePosition();
        SetCharacterHighlight();
        Dirty = false;
        shownFrame = Battle.CurrentFrame;
    }

    private void UpdateSkillRangePosition()
    {
        // The indicator is null until its own loading ends. A character has the range drawn around
        // itself; for any other user it lies around the centre of the allies.
        if (SkillRangeIndicator != null)
            SkillRangeIndicator.Transform.Position = Executer is Character ? Executer.PositionVisual
                : MathHelper.ConvertToVisual(BattleService.GetAllyCenter(Battle, Executer.GroupTag));
    }

    // What it will meet.

    public List<BattleEntity>? GetMainTargetList() => MainProcess?.GetTargetList().Targets;

    private (List<BattleEntity>? InRange, HashSet<BattleEntity> Targets, HashSet<BattleEntity> Factors) GetTargetList()
    {
        // Sets, since several processes can find the same entity and one process can list it
        // twice.
        var (targets, factors) = (new HashSet<BattleEntity>(), new HashSet<BattleEntity>());
        foreach (var process in ProcessList)
        {
            var found = process.GetTargetList();
            // Null and empty lists are both passed over, so a process without targets adds no
            // factors either.
            if (found.Targets is not { Count: > 0 })
                continue;
            targets.UnionWith(found.Targets);
            factors.UnionWith(found.Factors ?? []);
        }
        return (FindInRange(), targets, factors);
    }

    private List<BattleEntity>? FindInRange()
    {
        // Without a main process there is no rule to search by. SetCharacterHighlight takes null
        // as nobody in range.
        if (MainProcess == null)
            return null;
        var (action, way) = (SkillCard.Action, Input2D - Executer.Position2D);
        // An aim exactly on the user has no direction, so the way the user faces is taken instead.
        var found = Executer.EntityTargetFinder.FindCandidates(Battle, MainProcess.TargetCandidateRule, true, action.Range, action.Angle,
            action.MinRange, Executer.Position2D, way == Vec2.Zero ? Executer.Direction : way, SkillCard.SkillSlot);
        // Where the stage limits skills to certain areas, those who stand outside all of them
        // aren't shown as in range. An empty list of areas limits nothing.
        if (skillBulletTimeProcessor.TemporaryCanUseSkillAreas is { Count: > 0 } areas)
            found?.RemoveAll(entity => !areas.Exists(area => area.IsInRange(entity.Position2D)));
        return found;
    }

    private void SetCharacterHighlight()
    {
        var (inRange, targets, factors) = GetTargetList();
        foreach (var (visual, entity) in Visuals)
        {
            var factor = default(BulletArmorFactor);
            // Being a target outweighs being in range, so an entity that is both gets the target
            // highlight. Whoever is neither has an older highlight switched off.
            if (targets.Contains(entity))
            {
                visual.OnSkillTargetHighlight();
                if (factors.Contains(entity))
                    factor = FactorAgainst(entity.ArmorType);
            }
            else if (inRange?.Contains(entity) == true)
            {
                visual.OnInSkillRangeHighlight();
            }
            else
            {
                visual.OffHighlight();
            }
            // Called for those without a factor too, as this is what switches off a damage mark
            // left from an earlier aim.
            visual.OnSkillTargetDamageAttribute(factor.ShowHighlightFloater,
                factor.ShowHighlightFloater ? factor.Attribute : DamageAttribute.Normal);
        }
    }

    /// <summary>
    /// Looks up the pair of the card's bullet type and the target's armor in the table of the
    /// card's owner. An owner without a table, or a pair that isn't in it, gives the default, which
    /// shows no damage mark.
    /// </summary>
    private BulletArmorFactor FactorAgainst(ArmorType armor) => (SkillCard.OwnerEntity switch
    {
        Character character => character.BulletArmorFactorTable,
        SkillActor actor => actor.BulletArmorFactorTable,
        _ => null,
    })?.TryGetValue((bulletType, armor), out var factor) == true ? factor : default;

    private IEnumerable<(IHighlitable Visual, BattleEntity Entity)> Visuals
    {
        get
        {
            // Put together anew at each read, so it covers the covers and actors that the scene
            // holds at that moment.
            var all = skillBulletTimeProcessor.Scene.ActorComponent;
            return all.Obstacles.Select(static cover => ((IHighlitable)cover, (BattleEntity)cover.GroundObstacle!))
                .Concat(all.Actors.Select(static actor => ((IHighlitable)actor, (BattleEntity)actor.Character!)));
        }
    }

    private void RemoveMarks()
    {
        foreach (var (visual, _) in Visuals)
        {
            // Highlight and damage mark are separate on a visual, so both have to be switched off.
            visual.OffHighlight();
            visual.OnSkillTargetDamageAttribute(false, DamageAttribute.Normal);
        }
    }

    protected override void OnDestroy()
    {
        // The indicator isn't attached to the guide and wouldn't go with it.
        Destroy(SkillRangeIndicator);
        // The marks sit on the visuals of others and would outlast the guide. They can only be
        // reached through the scene, so they are skipped if Init never ran or the scene is gone.
        if (skillBulletTimeProcessor?.Scene != null)
            RemoveMarks();
    }
}
