/*
 * Ties one battle character to the figure on screen: bones, renderers, animator, timelines, bar,
 * emoji and effect players. Initialize stores the Character first, because the later steps read
 * it, then builds the rest in a fixed order and subscribes to the battle's events. From then on
 * Update drives the icon and status players, while LateUpdate lifts the parts of those who fly.
 * Subclasses replace single steps through the virtual methods. Release hands back camera, bar,
 * emoji and battle events, and OnDestroy calls it again, so it must bear being repeated.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Shows one fighter of a battle. It reads what the battle says of her and never changes it; her template gives the bones and scenes.
/// </summary>
public partial class CharacterVisual : EntityVisual, IHighlitable, ISkillUserVisual, IAudioEntity
{
    /// <summary>Which way a bone looks.</summary>
    public enum ForwardVector
    {
        Forward,
        Right,
        Up,
        Back,
        Left,
        Down,
    }

    private const float DegreesPerTurn = 360;

    /// <summary>
    /// Kept from RegisterWithCamera so that Release signs off with the same camera; null when there
    /// is nothing to sign off from.
    /// </summary>
    private GroundCamera? groundCamera;
    private protected UIHPBar? uiHpBar;
    private List<Transform>? transformToApplyHeightOffsetList;
    private protected Vector3 heightOffsetVector;
    private protected bool checkHeightOffset;

    /// <summary>Where the lift has put them, within their parents.</summary>
    private Vector3 raisedBody = new(float.NaN);
    /// <summary>
    /// Runs parallel to transformToApplyHeightOffsetList: entry i remembers part i. Lift fills both
    /// together, and LateUpdate relies on equal lengths.
    /// </summary>
    private Vector3[]? raisedParts;
    private protected TurretRotation? turretRotation;
    private BuffIconPlayer? buffIconPlayer;
    private StatusEffectPlayer? statusEffectPlayer;
    /// <summary>
    /// Filled by MapTimelines, read by TimelineOf. The form is part of the key because the same
    /// slot can play another timeline once she has changed form.
    /// </summary>
    private readonly Dictionary<(SkillSlot Slot, bool IsFormConversed), int> skillTimelineIndexDictionary = [];

    // The character's template sets these.

    public SceneObject? BodyBone, HeadBone, ShotBone, Shot2Bone, Shot3Bone, ExtraBone, Extra2Bone, Extra3Bone;
    public ForwardVector BodyBoneForward, HeadBoneForward, ShotBoneForward, Shot2BoneForward, Shot3BoneForward;
    public SceneObject? TurretHorizontal, TurretVertical;
    public ForwardVector TurretHorizontalForward, TurretVerticalForward;

    /// <summary>The character fades when she has fallen, not while she falls.</summary>
    public bool DeathShaderAfterAniClip = true;
    public ShaderBaseAnimationData? DeathShaderAniOverride;

    /// <summary>Usual form, other form.</summary>
    public List<AnimatorController>? AnimationControlOfFormList;
    public TimelineDirector? PlayableDirector;
    public List<Timeline>? NormalAttackSkillPlayableAssetList, PublicSkillPlayableAssetList, ExSkillPlayableAssetList,
        ExSkillCutInPlayableAssetList;
    public Timeline? OPPlayableAsset, AppearancePlayableAsset;

    public Animator? Animator { get; private set; }

    public Character? Character { get; set; }

    public BattleActorComponent? BattleActorComponent { get; private protected set; }

    /// <summary>Where she looks and aims.</summary>
    public Transform? LookTarget { get; set; }

    /// <summary>The character's weapon stands on the ground; her hips don't turn it.</summary>
    public bool IsWeaponMounted => Character?.IsWeaponMounted == true;

    public HPWidgetBase? HPBar { get; set; }

    public Emoji? CombatEmoji { get; set; }

    /// <summary>What floats above her is drawn in this order.</summary>
    public float FloaterDistanceFromCamera { get; private set; }

    public List<Renderer> Renderers { get; private set; } = [];

    public Action<CrowdControlGaugeEffect>? OnCrowdControlGaugeEffectHit { get; set; }

    public CharacterEffectPlayer? CharacterEffectPlayer { get; private set; }

    /// <summary>Only for those whose template has scenes.</summary>
    protected SkillTimelinePlayer? SkillTimelinePlayer { get; private set; }

    /// <summary>
    /// Judged by the first renderer alone, since SetRenderers switches them together. Without
    /// renderers she counts as not visible.
    /// </summary>
    public bool IsVisible => Renderers is [var first, ..] && first != null && first.Enabled;

    protected bool HideHpBar { get; set; }

    protected Battle? Battle => Character?.BattleCache;

    private bool IsOfPlayer => Character is Character fighter && fighter.GroupTag == Battle?.PlayerGroup.GroupTag;

    // For sounds.

    int IAudioEntity.AnimatorState => Animator != null ? Animator.Current.PathHash : 0;

    bool IAudioEntity.IsUsingExSkill => Character is Character fighter && HeroService.IsExSkillUseBehavior(fighter.CurrentBehavior);

    bool ISideEntity.IsPlayerSide => IsOfPlayer;

    bool IAudioEntity.IsLivingStudent => Character is { Alive: true, TacticEntityType: TacticEntityType.Student };

    long IAudioEntity.CharacterId => Character?.CharacterId ?? 0;

    /// <summary>
    /// The list of forms goes before the animator's own controller, so the names cover both forms
    /// and not just the one now playing. With neither, the result is empty.
    /// </summary>
    IReadOnlyList<string> IAudioEntity.ControllerNames =>
        AnimationControlOfFormList is { Count: > 0 } forms ? [.. forms.Select(static form => form.Name)]
        : Animator?.Controller is AnimatorController only ? [only.Name] : [];

    protected override void OnCreate()
    {
        base.OnCreate();
        if (Layer.Unit > 0)
            SceneObject.SetLayerOfTree(Layer.Unit);
    }

    /// <summary>
    /// The order matters. Character and BattleActorComponent are needed by nearly all that follows,
    /// the animator must be found before the form is checked at the end, and the director before
    /// ShowSigns.
    /// </summary>
    public virtual void Initialize(Character character, BattleActorComponent battleActorComponent)
    {
        Character = character;
        BattleEntity = character;
        BattleActorComponent = battleActorComponent;
        MapTimelines(character);
        Transform.Face(character.Direction);
        ForceSyncTransform();
        FindRenderers();
        Animator = GetComponent<Animator>();
        if (Animator != null)
        {
            Animator.Play("Base Layer.Normal.Idle");
            AnimationController = new CharacterAnimationController(Animator, this);
        }
        RegisterWithCamera();
        // Must come before ShowSigns: CreatePlayers makes no SkillTimelinePlayer while the
        // director is null.
        if (PlayableDirector == null)
            PlayableDirector = GetComponent<TimelineDirector>();
        ShowSigns(character);
        if (GetComponent<ZorvAimIK>() is ZorvAimIK aim)
            aim.IKType = Row.AimIKType;
        // Taken back in OnDestroy and not in Release, so a released figure still hears of a
        // revival.
        character.Revived += ApplyRevived;
        PrepareMaterials();
        CreateEntities(battleActorComponent);
        ShowCover(character.GetLinkedObstacle());
        Listen();
        // Asks for the horizontal part only, whereas AddMovement takes either part as a turret. A
        // figure with just a vertical part therefore gets this component as well as the turret's
        // movement.
        if (TurretHorizontal == null)
            SceneObject.GetOrAddComponent<ZorvRotateBodyIK>();
        SceneObject.GetComponentInChildren<LogicEffectMaterialMapping>()?.Initialize(Battle!, character);
        CheckFormConversionDefault();
    }

    /// <summary>What floats above a fighter: bar, buffs and feelings.</summary>
    protected void ShowSigns(Character character)
    {
        Lift(character);
        // Has to be set before InitHpBar and InitCombatEmoji, which both load from it and do
        // nothing new while it is null.
        uiHpBar = UIManager.Instance.Get<UIHPBar>();
        CreatePlayers();
        BattleActorComponent!.Parent.UIBattle?.RefreshChaserChampions();
        InitHpBar();
        InitCombatEmoji();
    }

    /// <summary>
    /// Inactive parts are included so that those switched on later also obey SetRenderers.
    /// Renderers that aren't meshes are left out and keep their own state.
    /// </summary>
    private protected void FindRenderers() =>
        Renderers = SceneObject.GetComponentsInChildren<Renderer>(includeInactive: true)
        .FindAll(static renderer => renderer is MeshRenderer);

    private protected void Lift(Character character)
    {
        checkHeightOffset = character.AirUnitHeight != 0;
        // LateUpdate goes to sleep when there is no height to apply. This wakes it, so that a new
        // height is noticed.
        Sleep(false);
        heightOffsetVector = new Vector3(0, MathHelper.ToMeter(character.AirUnitHeight), 0);
        if (SceneObject.GetComponentsInChildren<ApplyAirUnitHeightToTransform>() is not { Count: > 0 } lifted)
            return;
        // The lists stay unset when no part carries the marker; the body bone of an air unit is
        // lifted all the same.
        transformToApplyHeightOffsetList = lifted.ConvertAll(static marker => marker.Transform);
        raisedParts = new Vector3[lifted.Count];
        // NaN equals nothing, not even itself, so the first comparison in Raise fails for each
        // part and the first lift is sure to happen. Zero would not do: a part resting at its
        // parent's origin would be taken for lifted.
        Array.Fill(raisedParts, new Vector3(float.NaN));
    }

    /// <summary>
    /// Looked up anew at each call and only usable once Character is set.
    /// </summary>
    protected CharacterExcel Row => DataManager.Need<CharacterData>().GetCharacterData(Character!.CharacterId);

    protected virtual void CreatePlayers()
    {
        CharacterEffectPlayer = new CharacterEffectPlayer(Character!, this);
        buffIconPlayer = new BuffIconPlayer(this);
        statusEffectPlayer = new StatusEffectPlayer(this);
        if (PlayableDirector == null)
            return;
        SkillTimelinePlayer = PlayableDirector.SceneObject.GetOrAddComponent<SkillTimelinePlayer>();
        // Summoned characters, projectiles and NPCs get false here, everyone else true.
        SkillTimelinePlayer.Initialize(Character!.GroupTag, this, PlayableDirector,
            Character is not (SummonedCharacter or ProjectileBoundCharacter) && !Character.IsNPC, isSupporter: false);
    }

    /// <summary>Never twice.</summary>
    private void Listen()
    {
        if (Battle is not Battle battle)
            return;
        // Removing a handler that isn't there does nothing, so this is harmless the first time and
        // prevents double calls when Listen runs again.
        StopListening(battle);
        battle.GameStateChanged += BattleCache_GameStateChanged;
        battle.StageTopographyChanged += BattleCache_StageTopographyChanged;
    }

    private void StopListening(Battle battle)
    {
        battle.GameStateChanged -= BattleCache_GameStateChanged;
        battle.StageTopographyChanged -= BattleCache_StageTopographyChanged;
    }

    /// <summary>
    /// Cleared first, so a second Initialize with another character, star grade or gear tier leaves
    /// no old slots behind. Where two rows give the same slot and form, the later row wins.
    /// </summary>
    private void MapTimelines(Character character)
    {
        skillTimelineIndexDictionary.Clear();
        foreach (var row in DataManager.Need<CharacterData>()
            .GetCharacterSkillListDatas(character.CharacterId, character.WeaponSetting.StarGrade, character.GearSetting.Tier))
        {
            Map(SkillSlot.NormalAttack01, row.NormalSkillGroupIdLength, row.NormalSkillTimeLineIndexLength, row.NormalSkillTimeLineIndex);
            Map(SkillSlot.ExSkill01, row.ExSkillGroupIdLength, row.ExSkillTimeLineIndexLength, row.ExSkillTimeLineIndex);
            Map(SkillSlot.PublicSkill01, row.PublicSkillGroupIdLength, row.PublicSkillTimeLineIndexLength, row.PublicSkillTimeLineIndex);

            void Map(SkillSlot first, int skills, int indices, Func<int, int> index)
            {
                // The shorter of the two columns decides: with 3 skills but 2 indices, only the
                // first slot and the one after it are mapped. Adding i to the slot needs the slots
                // of a kind to have consecutive values.
                for (var i = 0; i < Math.Min(skills, indices); i++)
                    skillTimelineIndexDictionary[(first + i, row.IsFormConversion)] = index(i);
            }
        }
    }

    /// <summary>Null when the skill has no scene of its own.</summary>
    private protected Timeline? TimelineOf(SkillSlot slot, List<Timeline>? timelines) =>
        timelines is not null && Character is Character fighter
        && skillTimelineIndexDictionary.TryGetValue((slot, fighter.IsFormConversed), out var index) && index >= 0 && index < timelines.Count
        ? timelines[index] : null;

    /// <summary>
    /// With onlyOther, a controller that is already the right one is not assigned again.
    /// </summary>
    private void CheckFormConversionDefault() => TakeForm(Character?.IsFormConversed == true, onlyOther: true);

    private bool TakeForm(bool isFormConversed, bool onlyOther)
    {
        var index = isFormConversed ? 1 : 0;
        // && binds tighter than ||, so onlyOther belongs to the controller comparison alone. A
        // list with one form has no index 1: a changed character then keeps her controller and the
        // answer is false.
        if (Animator == null || AnimationControlOfFormList is not List<AnimatorController> forms || index >= forms.Count || onlyOther
            && Animator.Controller == forms[index])
            return false;
        Animator.Controller = forms[index];
        return true;
    }

    protected virtual void InitHpBar()
    {
        var row = Row;
        HideHpBar = row.HPBarHide;
        if (row.UseObjectHPBAR)
        {
            BattleActorComponent?.Parent.UIBattle?.UIObjectHPBar?.AddToShow(this);
            HideHpBar = true;
        }
        // The bar is loaded even when HideHpBar is set; ShowHpBar then keeps it hidden. An
        // existing bar is reused, so calling this twice doesn't load two.
        if (HPBar == null && uiHpBar != null)
            HPBar = LoadHpBar(uiHpBar);
        ShowHpBar(true);
    }

    /// <summary>Some never have one.</summary>
    internal void ShowHpBar(bool isShown)
    {
        if (HPBar != null)
            HPBar.SetVisibility(isShown && !HideHpBar);
    }

    /// <summary>
    /// The raid boss is asked for first. A dummy raid boss is shut out of that case and goes on to
    /// HasBossBar, which may still give it a boss's bar or else the ordinary one.
    /// </summary>
    protected virtual HPWidgetBase LoadHpBar(UIHPBar bars) =>
        Character is RaidBossCharacter and not DummyRaidBossCharacter ? bars.LoadRaidBossHpBar(this)
        : HasBossBar ? bars.LoadBossHpBar(this) : bars.LoadCharacterHpBar(this);

    /// <summary>Where several bosses are chased at once, each has a small one.</summary>
    private bool HasBossBar => Character!.TacticEntityType is TacticEntityType.Boss or TacticEntityType.Champion
        && !((Battle!.BattleType & BattleTypes.WeekDungeon) != 0
            && DataManager.Need<WeekDungeonData>().TryGetDungeonExcel(Battle.StageId, out var dungeon)
            && dungeon.WeekDungeonType is WeekDungeonType.ChaserA or WeekDungeonType.ChaserB or WeekDungeonType.ChaserC);

    public void InitCombatEmoji()
    {
        if (CombatEmoji == null && uiHpBar != null)
            CombatEmoji = uiHpBar.LoadEmoji(this);
    }

    protected virtual void CreateEntities(BattleActorComponent battleActorComponent)
    {
        var movement = AddMovement(battleActorComponent);
        if (GetComponent<LookAtController>() is not LookAtController looking)
            return;
        // Linked before looking.Initialize runs, so the movement already knows its controller by
        // then.
        movement.LookAtController = looking;
        looking.Initialize(this);
    }

    /// <summary>A turret turns by itself, and its carrier only to drive.</summary>
    private protected CharacterMovementComponent AddMovement(BattleActorComponent battleActorComponent)
    {
        // One of the two parts is enough; the other is handed to SetTurret as null.
        var hasTurret = TurretHorizontal != null || TurretVertical != null;
        var movement = hasTurret ? SceneObject.AddComponent<TSSMovementComponent>()
            : SceneObject.AddComponent<CharacterMovementComponent>();
        movement.Character = Character;
        movement.BodyBoneTransform = BodyBone != null ? BodyBone.Transform : Transform;
        // From degrees to whole turns: 720 becomes 2.
        movement.TimeLineActionRotateSpeed = ConstData.CombatData.TimeLineActionRotateSpeed / DegreesPerTurn;
        if (hasTurret)
        {
            turretRotation = SceneObject.AddComponent<TurretRotation>();
            turretRotation.SetTurret(battleActorComponent, this, NodeOf(TurretHorizontal), NodeOf(TurretVertical), TurretHorizontalForward,
                TurretVerticalForward);
        }
        return movement;

        static Transform? NodeOf(SceneObject? part) => part != null ? part.Transform : null;
    }

    protected virtual void RegisterWithCamera()
    {
        groundCamera = BattleActorComponent?.Parent.GroundCamera;
        if (groundCamera != null)
            groundCamera.RegisterCharacter(this);
    }

    protected override void Update()
    {
        buffIconPlayer?.Update();
        statusEffectPlayer?.Update();
    }

    /// <summary>
    /// Runs after Update, on the pose of this frame.
    /// </summary>
    protected override void LateUpdate()
    {
        if (!checkHeightOffset)
        {
            Sleep();
            return;
        }
        // The body bone needs IsAirUnit as well as a height; the marked parts below need only the
        // height.
        if (Character is { IsAirUnit: true } && BodyBone != null)
            Raise(BodyBone.Transform, ref raisedBody);
        for (var i = 0; i < transformToApplyHeightOffsetList?.Count; i++)
            Raise(transformToApplyHeightOffsetList[i], ref raisedParts![i]);
    }

    /// <summary>Upon the pose that her movement has just given her. What nothing has moved since the last time is up already.</summary>
    private void Raise(Transform part, ref Vector3 raised)
    {
        if (part.LocalPosition == raised)
            return;
        // The offset is added in world space but remembered in local space, so a parent that moves
        // doesn't make the part look changed. Say the pose puts a part at 0.8 under an unturned,
        // unscaled parent and the offset is 1.5: it goes to 2.3. If nothing writes to it, the next
        // frame finds 2.3 and skips it; without that check it would climb to 3.8. If the pose
        // writes 0.8 again, it is lifted again.
        part.Position += heightOffsetVector;
        raised = part.LocalPosition;
    }

    /// <summary>
    /// Bar and emoji follow only when the renderers really changed. A figure without renderers
    /// leaves both as they are.
    /// </summary>
    public void SetVisibility(bool isVisible)
    {
        if (!SetRenderers(isVisible))
            return;
        ShowHpBar(isVisible);
        if (CombatEmoji != null)
            CombatEmoji.SetVisibility(isVisible);
    }

    /// <summary>False when she is so already.</summary>
    private bool SetRenderers(bool isVisible)
    {
        // Hiding is skipped if the first is already off. Showing is skipped only if it is on and
        // also casts a shadow, so a visible figure without shadows still goes through the loop and
        // gets them back.
        if (Renderers is not [var first, ..] || first.Enabled == isVisible && (!isVisible || first.CastsShadow))
            return false;
        foreach (var renderer in Renderers)
            if (renderer != null)
            {
                renderer.Enabled = isVisible;
                renderer.CastsShadow = true;
            }
        return true;
    }

    /// <summary>
    /// Jumps straight to the battle's position, with no smoothing; without a Character it does
    /// nothing.
    /// </summary>
    public void ForceSyncTransform()
    {
        if (Character is Character fighter)
            Transform.Position = fighter.PositionVisual;
    }

    /// <summary>Gives back what she has borrowed. Happens several times in her life.</summary>
    public void Release()
    {
        if (groundCamera != null)
            groundCamera.ReleaseCharacter(this);
        groundCamera = null;
        // Each borrowed thing is set to null once returned, so a second call passes over it and
        // InitHpBar or InitCombatEmoji can load a new one.
        if (HPBar != null)
            HPBar.Unload();
        HPBar = null;
        if (CombatEmoji != null)
            CombatEmoji.Unload();
        CombatEmoji = null;
        // Battle is reached through Character, so a figure that was never initialized ends here
        // with nothing to unsubscribe.
        if (Battle is not Battle battle)
            return;
        StopListening(battle);
        StopWatchingEffects(battle);
    }

    public virtual void ReleaseAddressable()
    {
        if (!GameMain.IsLowMemoryDevice || Character is null)
            return;
        // Must be the address by which EntityVisualFactory.CreateCharacter loads the figure.
        ResourceService.Release("Character/" + Row.ModelPrefabName);
        if (AudioController is EntityAudioController audio)
            audio.ReleaseAddressable();
    }

    protected override void OnDestroy()
    {
        // Runs before base.OnDestroy, and the Character outlives this figure: a handler left on it
        // would call into a destroyed object.
        if (Character is Character fighter)
            fighter.Revived -= ApplyRevived;
        Release();
        base.OnDestroy();
    }
}
