using System.Collections;
using System.Numerics;

namespace Zorv.MinigameShooting;

/// <summary>What belongs to a section of the run: fighters and their shots.</summary>
public abstract class Entity : Behaviour
{
    /// <summary>Of the template that it was made from.</summary>
    public string AddressKey { get; set; } = "";

    public int SectionIndex { get; set; }
}

/// <summary>
/// A fighter, the player's or an enemy. It stands on the ground as an obstacle that others walk around, or walks as an agent. What it does
/// is decided by its state machine, which is there once its skills have loaded.
/// </summary>
public sealed class Character : Entity
{
    private const float Height = 1.8f;

    private readonly List<Collider> colliders = [];
    private List<Renderer> renderers = [];
    private List<Material> materials = [];
    private HitFlash? flash;
    private Routine? toggling;

    /// <summary>The muzzle.</summary>
    [Authored] public Transform? ShotBone { get; set; }
    [Authored] public Transform? HeadBone { get; set; }
    [Authored] public Transform? BodyBone { get; set; }

    /// <summary>The timelines of the public skills, for fighters that have more than a movement for them.</summary>
    [Authored] public TimelineDirector? PublicSkillTimelinePlayer { get; set; }

    public MiniGameShootingCharacterExcel Data { get; private set; }

    /// <summary>Without one he never attacks.</summary>
    public SkillData? AttackData { get; private set; }

    /// <summary>A place stays empty when its skill didn't load.</summary>
    public SkillData?[] PublicSkillData { get; private set; } = [];

    public CharacterStateMachine? StateMachine { get; private set; }

    public CharacterStat Stat { get; private set; } = null!;

    public CharacterAnimationController AnimationController { get; private set; } = null!;

    public CharacterBuffController BuffController { get; private set; } = null!;

    public MGSAudioController AudioController { get; private set; } = null!;

    /// <summary>By id, in the order in which they were taken.</summary>
    public Dictionary<long, Geas> Geas { get; } = [];

    public NavAgent Agent { get; private set; } = null!;

    public NavObstacle Obstacle { get; private set; } = null!;

    public bool IsPlayer { get; private set; }

    /// <summary>A skill that is being fired keeps him from turning.</summary>
    public bool HoldRotation { get; set; }

    public bool Initialized { get; private set; }

    /// <summary>The muzzle's place when there is none: at the height of a hand.</summary>
    public Vector3 ShotPosition => ShotBone != null ? ShotBone.Position : Transform.Position + new Vector3(0, 0.6f, 0);

    public Character? Target => StateMachine?.BlackBoard.Target;

    /// <summary>Screens show the damage, and the hit points that are left.</summary>
    public event Action<Character, long, bool, Vector3?>? Damaged;
    public event Action<Character>? HpChanged;
    public event Action<Character>? Died;

    protected override void OnCreate() => SceneObject.SetLayerOfTree(Layer.Unit);

    // Before he stands in the street.

    /// <summary>The spawn point calls it right after the figure was made.</summary>
    public void InitData(MiniGameShootingCharacterExcel excel)
    {
        Data = excel;
        AudioController = GetOrAddComponent<MGSAudioController>();
        AudioController.AudioPlayer = GetOrAddComponent<AudioPlayer>();
        AudioController.VoicePlayer = GetOrAddComponent<VoicePlayer>();
        AudioController.Initialize();
        Agent = GetOrAddComponent<NavAgent>();
        Agent.Radius = excel.BodyRadius;
        Obstacle = GetOrAddComponent<NavObstacle>();
        Obstacle.Enabled = false;
        Obstacle.IsRound = true;
        Obstacle.Size = new Vector3(excel.BodyRadius * 2);
        foreach (var collider in GetComponentsInChildren<Collider>(includeInactive: true))
        {
            colliders.Add(collider);
            collider.IsTrigger = true;
            if (collider is CapsuleCollider capsule)
            {
                // The figure's scale is no part of the table's radius.
                capsule.Radius = excel.BodyRadius / Math.Max(excel.Scale, 0.01f);
                capsule.Height = Height;
            }
            collider.GetOrAddComponent<CharacterParts>().Character = this;
        }
    }

    /// <summary>`ready` is called whatever didn't load.</summary>
    public void Initialize(int section, string key, bool isPlayer, Action? ready)
    {
        AddressKey = key;
        SectionIndex = section;
        IsPlayer = isPlayer;
        AnimationController = new(this);
        BuffController = new(this);
        renderers = GetComponentsInChildren<Renderer>(includeInactive: true);
        materials = MaterialsOf(renderers);
        flash = new HitFlash(this, GetComponent<HighlightRendererException>() is { HighlightExceptionList: { Count: > 0 } never }
            ? MaterialsOf(renderers.Except(never)) : materials);
        Stat = new(this, Data);
        MGSManager.Instance.Show(this);
        this.Hear<OnSectionEnd>(HandleSectionEnd, evenHidden: true);
        StartRoutine(CoInitAttackData(ready));
    }

    private static List<Material> MaterialsOf(IEnumerable<Renderer> renderers) =>
        [.. renderers.Select(static renderer => renderer.OwnMaterial).Distinct()];

    private IEnumerator CoInitAttackData(Action? ready)
    {
        var attack = Load(Data.NormalAttackSkillData);
        var skills = new Answer<SkillData?>[Data.PublicSkillDataLength];
        for (var i = 0; i < skills.Length; i++)
            skills[i] = Load(Data.PublicSkillData(i));
        yield return attack;
        foreach (var skill in skills)
            yield return skill;
        AttackData = attack.Value?.Copy();
        PublicSkillData = Array.ConvertAll(skills, static skill => skill.Value?.Copy());
        StateMachine = IsPlayer ? new PlayerStateMachine(this) : new EnemyStateMachine(this);
        Initialized = true;
        ready?.Invoke();
    }

    private static Answer<SkillData?> Load(string? address) => new(done =>
    {
        if (string.IsNullOrEmpty(address))
            done(null);
        else
            ResourceService.LoadAsync(address, done);
    });

    // What he does.

    protected override void Update()
    {
        if (!Initialized)
            return;
        StateMachine!.Update();
        BuffController.Step();
        AnimationController.Step();
    }

    public void Warp(Vector3 place) => Agent.Warp(place);

    /// <summary>A fighter walks, or stands as an obstacle.</summary>
    public void NavToggle(bool move)
    {
        StopRoutine(toggling);
        toggling = StartRoutine(CoNavToggle(move));
    }

    private IEnumerator CoNavToggle(bool move)
    {
        if (move)
        {
            Obstacle.Enabled = false;
            yield return null;
            Agent.Enabled = true;
            Agent.IsStopped = false;
        }
        else
        {
            Agent.ResetPath();
            Agent.Enabled = false;
            Obstacle.Enabled = true;
        }
        toggling = null;
    }

    /// <summary>Of the current state's animation: its skill is fired.</summary>
    public void ShotEvent()
    {
        if (IsPlayer)
            MGSLogicService.PlayVoice(VoiceEvent.MGS_Attacking, Data.UniqueId);
        var skill = AttackData;
        if (StateMachine!.GetCurrentPublicStateIndex() is >= 0 and var index)
        {
            StateMachine.BlackBoard.UsePublicSkill(index);
            skill = StateMachine.BlackBoard.GetPublicSkill(index);
        }
        else if (StateMachine.CurState != CharacterState.Attack)
        {
            return;
        }
        AudioController.OnPlayAnimation(MGSAudioController.Shot, false);
        if (skill != null)
            Fire(skill);
    }

    /// <summary>Single shots, which are nearly all, need no routine.</summary>
    private void Fire(SkillData skill)
    {
        if (skill is InstantlySkillData { Prefab: not "", RangeArea: Area area })
            MGSManager.Instance.ProjectilePool.PlayAndPool(this, skill.Prefab, area.GetCenter(Transform.Position, Transform.Forward),
                Transform.Forward);
        if (skill.ShotCount > 1 && skill.ShotDelay > 0)
        {
            StartRoutine(CoShot(skill));
            return;
        }
        for (var i = 0; i < skill.ShotCount; i++)
            Shoot(skill, i);
    }

    private IEnumerator CoShot(SkillData skill)
    {
        HoldRotation |= skill.HoldRotation;
        var state = StateMachine!.CurState;
        var wait = new WaitSeconds(skill.ShotDelay);
        for (var i = 0; i < skill.ShotCount; i++)
        {
            if (i > 0)
                yield return wait;
            // Another state has let go of the aim already.
            if (StateMachine.CurState != state || StateMachine.IsStopped)
                yield break;
            Shoot(skill, i);
        }
        HoldRotation = false;
    }

    private void Shoot(SkillData skill, int number)
    {
        var direction = Transform.Forward;
        if (skill.ShotCount > 1 && skill.ShotAngleRange != 0)
            direction = Flat.Turn(direction, skill.ShotAngleRange - 2 * skill.ShotAngleRange * number / (skill.ShotCount - 1));
        switch (skill)
        {
            case ProjectileSkillData projectile:
                MGSLogicService.ProjectileSkill(this, projectile, direction);
                break;
            case InstantlySkillData blow:
                MGSLogicService.InstantlySkill(this, blow, direction);
                break;
            case ProjectileTargetSkillData thrown:
                MGSLogicService.ProjectileTargetSkill(this, thrown);
                break;
        }
    }

    // What happens to him.

    /// <summary>By an attack. Without `fontPos` its number is shown at the fighter.</summary>
    public void Hit(long oriDamage, CharacterStat attackerStat, SkillData skillData, Vector3? fontPos)
    {
        if (skillData.HitPrefab != "")
        {
            var bone = GetBone(skillData.HitSocket);
            MGSLogicService.PlayEffect(skillData.HitPrefab, bone.Position, bone.Forward);
        }
        var (isCritical, damage) = MGSLogicService.CalcDamage(oriDamage, attackerStat.CriticalRate.Current,
            attackerStat.CriticalDamageRate.Current, Stat.DefensePower.Current);
        Hit(damage, isCritical, fontPos);
        foreach (var effect in skillData.LogicEffects)
            effect.Apply(this);
    }

    /// <summary>Damage that is worked out already. He falls when his state machine sees it.</summary>
    public void Hit(long damage, bool isCritical, Vector3? fontPos)
    {
        flash?.Play(false);
        Damaged?.Invoke(this, damage, isCritical, fontPos);
        Stat.Hp = Math.Max(Stat.Hp - damage, 0);
        RefreshHpBar();
    }

    public void RefreshHpBar() => HpChanged?.Invoke(this);

    public void AddContinuousLogicEffect(ContinuousLogicEffect effect) => BuffController.AddContinuousLogicEffect(effect);

    public void RemoveContinuousLogicEffect(long id) => BuffController.RemoveContinuousLogicEffect(id);

    /// <summary>The fighter's state machine has begun the fall.</summary>
    public void Die()
    {
        BuffController.RemoveAllBuff();
        foreach (var collider in colliders)
            collider.Enabled = false;
        StopRoutine(toggling);
        Agent.Enabled = false;
        Obstacle.Enabled = false;
        Died?.Invoke(this);
        StartRoutine(CoDeadAni(AnimationController.GetLength(AnimatorState.Die)));
        MGSManager.Instance.RemoveEntity(this);
    }

    private IEnumerator CoDeadAni(float seconds)
    {
        yield return new WaitSeconds(seconds);
        flash?.Stop();
        if (EntityVisualService.DeathShaderAnimationData is ShaderBaseAnimationData fade)
            yield return fade.CoPlay(materials, SetRendererShadowsOff);
        Destroy(SceneObject);
    }

    /// <summary>The disc under his feet stands for one, too.</summary>
    private void SetRendererShadowsOff()
    {
        foreach (var renderer in renderers)
        {
            renderer.CastsShadow = false;
            if (renderer is SpriteRenderer)
                renderer.Enabled = false;
        }
    }

    private void HandleSectionEnd(OnSectionEnd message)
    {
        if (!IsPlayer && message.SectionIndex == SectionIndex)
        {
            StopAllRoutines();
            Died?.Invoke(this);
            Destroy(SceneObject);
        }
    }

    /// <summary>The player has taken an upgrade. One that doesn't load is noted all the same.</summary>
    public void AddGeas(long id)
    {
        MGSLogicService.PlayVoice(VoiceEvent.MGS_GeasGet, Data.UniqueId);
        MGSManager.Instance.Summary.AddGeas(id);
        if (Geas.TryGetValue(id, out var known))
            known.Apply(this);
        else if (MiniGameShootingData.Load().TryGetGeasExcel(id, out var row))
            ResourceService.LoadAsync<LogicEffect>(row.GeasData, effect =>
            {
                if (effect == null || this == null)
                    return;
                if (!Geas.TryGetValue(id, out var geas))
                    Geas[id] = geas = new Geas(row, effect);
                geas.Apply(this);
            });
    }

    public Transform GetBone(EffectBone socket)
    {
        if (socket == EffectBone.Head && HeadBone != null)
            return HeadBone;
        return BodyBone != null ? BodyBone : Transform;
    }
}

/// <summary>Leads from a body to its fighter.</summary>
public sealed class CharacterParts : Behaviour
{
    public Character Character { get; set; } = null!;
}

/// <summary>What a fighter steps on: tiles that do something to him, and exits.</summary>
public sealed class CharacterTilePhysics : Behaviour
{
    private Character character = null!;

    protected override void OnStart()
    {
        character = GetComponent<Character>()!;
        foreach (var collider in GetComponentsInChildren<Collider>())
        {
            collider.Entered += other => Touch(other, true);
            collider.Stayed += other => Touch(other, false);
        }
    }

    /// <summary>What lasts is renewed as long as he stands there.</summary>
    private void Touch(Collider other, bool isEnter)
    {
        if (!character.Initialized)
            return;
        if (other.GetComponent<LogicEffectTile>() is LogicEffectTile { LogicEffect: LogicEffect effect } tile
            && !(character.IsPlayer ? tile.IgnorePlayer : tile.IgnoreEnemy) && (isEnter || effect is ContinuousLogicEffect))
            effect.Apply(character);
        if (character.IsPlayer && other.GetComponent<EndPoint>() is EndPoint { Activated: true } exit)
            exit.NextSection();
    }
}
