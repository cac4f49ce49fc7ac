using System.Numerics;

namespace Zorv.Presentation;

/// <summary>The places that a timeline has for the player's team.</summary>
public enum TimelineEntityIndex
{
    MainFirst = 0,
    MainSecond = 1,
    MainThird = 2,
    MainForth = 3,
    SupportFirst = 4,
    SupportSecond = 5,
}

public static class TimelineService
{
    public static bool IsMain(int entityIndex) => entityIndex is >= 0 and < (int)TimelineEntityIndex.SupportFirst;

    public static bool IsSupport(int entityIndex) =>
        entityIndex is (int)TimelineEntityIndex.SupportFirst or (int)TimelineEntityIndex.SupportSecond;
}

/// <summary>
/// Stands in a timeline for one of the player's fighters. While the timeline has the scene, the real one stands here; then she
/// returns to where the fight has her.
/// </summary>
public sealed class TimelineActor : Behaviour
{
    public TimelineEntityIndex EntityIndex;

    /// <summary>The leader comes first, wherever she stands in the team.</summary>
    public bool IsLeader;

    /// <summary>The student's layer while the timeline plays; empty leaves it.</summary>
    public string TargetLayer = "";

    private readonly LayerTemporaryChanger layerChanger = new();
    private Transform? entityParent;
    private bool? applyRootMotionCache;

    public EntityVisual? EntityVisual { get; private set; }

    public Animator? Animator => EntityVisual != null ? EntityVisual.GetComponent<Animator>() : null;

    /// <summary>The student moves in her other way this time.</summary>
    public bool ShowsRandomAnimation { get; private set; }

    /// <summary>Outside a battle, and in a place that the team leaves empty, nothing happens.</summary>
    public void Initialize(bool setLeader)
    {
        if (EntityVisual != null || !TaskManager.IsAlive
            || TaskManager.Instance.GetTask<ZorvBattleTask>() is not
            {
                Battle: { Setting.LeftTeam: TeamSetting team } battle,
                Handler: BattleSceneHandler handler
            })
            return;
        var isSupport = TimelineService.IsSupport((int)EntityIndex);
        var id = FindEntity(isSupport ? team.Supporters : team.Starters, setLeader ? team.LeaderCharacterServerId : -1);
        // In the arena the other side may have the same student.
        var side = battle.PlayerGroup.GroupTag;
        var actors = handler.ActorComponent;
        EntityVisual = isSupport
            ? actors.FindSupporter(visual => visual.SupportActor is SupportActor supporter && supporter.CharacterId == id
                && supporter.GroupTag == side)
            : actors.FindActor(visual => visual.Character is Character fighter && fighter.CharacterId == id && fighter.GroupTag == side);
        if (EntityVisual == null)
            return;
        TakeOver(EntityVisual);
        BindTrack();
    }

    /// <summary>-1 for a place that stays empty.</summary>
    internal long FindEntity(IReadOnlyList<HeroSetting> places, long leaderServerId)
    {
        var index = (int)EntityIndex - (TimelineService.IsSupport((int)EntityIndex) ? (int)TimelineEntityIndex.SupportFirst : 0);
        if (places.FirstOrDefault(hero => hero.ServerId == leaderServerId) is HeroSetting leader)
        {
            if (index == 0)
                return leader.HeroId;
            places = [leader, .. places.Where(hero => hero != leader)];
        }
        return index < places.Count ? places[index].HeroId : -1;
    }

    private void TakeOver(EntityVisual visual)
    {
        if (visual.GetComponent<TimelineDirector>() is { State: DirectorState.Playing } own)
            own.Stop();
        var canBeRandom = visual is CharacterVisual fighter ? Free(fighter) : Show((SupportActorVisual)visual);
        ShowsRandomAnimation = TimelineAnimatorTrack.PickRandomAnimation(canBeRandom);
        if (visual.GetComponent<Animator>() is Animator animator)
        {
            applyRootMotionCache = animator.ApplyRootMotion;
            animator.ApplyRootMotion = false;
            animator.SetBool("ApplyIK", false);
        }
        Jump(visual);
        entityParent = visual.Transform.Parent;
        visual.Transform.SetParent(Transform, keepWorld: false);
        visual.Transform.LocalPosition = Vector3.Zero;
        visual.Transform.LocalRotation = Quaternion.Identity;
        if (TargetLayer != "" && Layers.IndexOf(TargetLayer) is > 0 and var layer)
            layerChanger.ChangeLayerRecursively(visual.Transform, Layers.IndexOf("Unit"), layer);
    }

    /// <summary>A fighter just being lifted away comes back for the scene. Tells whether she has another way to move.</summary>
    private static bool Free(CharacterVisual visual)
    {
        if (visual.RopeVisual is EvacuationRopeVisual rope && rope != null)
            rope.FinishSwing(true);
        visual.SetVisibility(true);
        visual.LookTarget = null;
        Move(visual, false);
        return visual.Character!.UseRandomMotionInFormDefault;
    }

    /// <summary>Supporters are seen in scenes only.</summary>
    private static bool Show(SupportActorVisual visual)
    {
        visual.SetVisibility(true);
        return visual.SupportActor!.UseRandomMotionInFormDefault;
    }

    /// <summary>The fight goes on placing the figures that it moves.</summary>
    private static void Move(CharacterVisual visual, bool isMoved)
    {
        if (visual.GetComponent<CharacterMovementComponent>() is CharacterMovementComponent movement)
            movement.IsActive = isMoved;
    }

    private static void Jump(EntityVisual visual) => visual.GetComponentInChildren<DynamicCharacter>()?.SkipCalculation(1);

    private void BindTrack()
    {
        if (SceneObject.GetComponentInParent<TimelineDirector>() is { Timeline: Timeline timeline } director
            && timeline.AllTracks().OfType<TimelineAnimatorTrack>()
            .FirstOrDefault(track => track.EntityIndex == EntityIndex) is TimelineAnimatorTrack found)
            director.Bind(found, Animator);
    }

    /// <summary>Gives the fighter back.</summary>
    public void OnStopped()
    {
        if (EntityVisual is not EntityVisual visual)
            return;
        EntityVisual = null;
        if (visual == null)
            return;
        Jump(visual);
        visual.Transform.SetParent(entityParent != null ? entityParent : null, keepWorld: false);
        if (visual is CharacterVisual shown)
        {
            Move(shown, true);
            if (shown.Character is Character fighter)
            {
                visual.Transform.Position = fighter.PositionVisual;
                visual.Transform.Rotation = Angles.Look(MathHelper.ConvertToVisual(fighter.Direction));
            }
        }
        (visual as SupportActorVisual)?.SetVisibility(false);
        if (applyRootMotionCache is bool moves && visual.GetComponent<Animator>() is Animator animator)
            animator.ApplyRootMotion = moves;
        applyRootMotionCache = null;
        layerChanger.Restore();
    }

    /// <summary>However the timeline goes, her fighter doesn't go with it.</summary>
    protected override void OnDestroy() => OnStopped();
}

/// <summary>No fighter is seen while the timeline plays.</summary>
public sealed class BattleActorInvisiblePlayable : TimelineClip
{
    protected override TimelineBehaviour? Create(TimelineDirector director, TimelineTrack track) => new Curtain();

    private sealed class Curtain : TimelineBehaviour
    {
        private readonly List<Renderer> hidden = [];

        protected override void OnGraphStart(TimelineDirector director)
        {
            if (!TaskManager.IsAlive || TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler is not BattleSceneHandler handler
                || handler == null)
                return;
            foreach (var actor in handler.ActorComponent.Actors)
                hidden.AddRange(actor.SceneObject.GetComponentsInChildren<Renderer>().Where(static renderer => renderer.Enabled));
            foreach (var renderer in hidden)
                renderer.Enabled = false;
        }

        protected override void OnGraphStop(TimelineDirector director)
        {
            foreach (var renderer in hidden)
                if (renderer != null)
                    renderer.Enabled = true;
            hidden.Clear();
        }
    }
}
