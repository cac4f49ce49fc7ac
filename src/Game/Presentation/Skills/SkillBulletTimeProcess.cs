/*
 * Runs the aiming phase of one skill card, from slowed time to the card's use or return. The
 * constructor switches aiming on and asks for a guide, which may arrive later through TakeGuide.
 * UpdateProcess is meant to run once for each picture: it checks that the card can still be
 * played, reads the finger, moves the guide, and on a lifted touch goes to Release. Release either
 * keeps the card for another touch or calls EndBulletTime, which undoes what the constructor began
 * and does its work only once, guarded by isEnded. The finger checks share two lists that are
 * refilled at each call.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// From the touch of a card until its skill is handed to the battle, or stays in the hand. Meanwhile time is slow, and a guide goes with
/// the finger.
/// </summary>
public sealed class SkillBulletTimeProcess
{
    private const string AreaTemplate = "UI/CanUseSkillAreaVisual Variant", ForbiddenGround = "CanNotUseSkillPoint";

    /// <summary>In metres above the ground.</summary>
    private const float AimHeight = 0.1f;

    /// <summary>
    /// Compared with a squared length, so it stands for a distance of about 0.03.
    /// </summary>
    private const float SameDirection = 0.001f;

    private readonly SkillCard skillCard;
    private readonly PlayerSkillCardManager? skillCardManager;
    /// <summary>
    /// Pairs each area with its circle, so that an area gets no second circle and a circle can be
    /// removed with its area.
    /// </summary>
    private readonly List<(TemporaryCanUseSkillArea Area, SceneObject Circle)> currentTemporaryCanUseSkillAreaVisuals = [];
    private readonly List<RayHit> hits = [];
    private readonly List<SceneObject> touched = [];
    private SceneObject? temporaryCanUseSkillAreaResource;
    private SkillGuide? skillGuide;
    /// <summary>
    /// isPressed tells that a touch is aiming now. hasNoGuide tells that the guide was refused,
    /// unlike a null skillGuide, which may still be loading.
    /// </summary>
    private bool isPressed, isEnded, hasNoGuide;

    public SkillBulletTimeProcess(BattleSceneHandler scene, SkillCard skillCard, bool isPressed)
    {
        // The fields and the area list are set before CreateSkillGuide is called, since that can
        // answer at once and the guide reads Battle and the areas through this object.
        Scene = scene;
        Battle = scene.Battle!;
        this.skillCard = skillCard;
        this.isPressed = isPressed;
        skillCardManager = Battle.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student) as PlayerSkillCardManager;
        scene.LogicComponent.Enter(static input => input.SetAiming(true));
        // A group that isn't found gives an empty list, which IsAllowed takes as no restriction.
        TemporaryCanUseSkillAreas = Battle.FindGroup(skillCard.OwnerEntity.GroupTag)?.TemporaryCanUseSkillAreas ?? [];
        // A card without an owner on the field, such as a vehicle's, has nothing to aim at.
        if (skillCard is CharacterSkillCard or SupportSkillCard)
            SkillGuide.CreateSkillGuide(this, skillCard, skillCard.OwnerEntity, TakeGuide);
    }

    public BattleSceneHandler Scene { get; }

    public Battle Battle { get; }

    public bool IsForEnemies => skillCard.CandidateRule.TargetSide.HasFlag(TargetSideId.Enemy);

    /// <summary>The battle's own list, which changes while somebody aims.</summary>
    public List<TemporaryCanUseSkillArea> TemporaryCanUseSkillAreas { get; }

    private bool NeedsGuide => skillCard is CharacterSkillCard or SupportSkillCard;

    /// <summary>
    /// Stays true while no guide has arrived. It turns false for a card that gets no guide at all,
    /// or for a guide without a main process; such cards are used through UseUnaimed.
    /// </summary>
    private bool NeedsAim => NeedsGuide && skillGuide is not { MainProcess: null };

    private Vec3 CasterPosition => MathHelper.ConvertToVisual(skillCard.OwnerEntity.Position2D);

    private void TakeGuide(SkillGuide? guide)
    {
        // Loading can outlast the aim. A guide that comes too late is destroyed here, because
        // EndBulletTime has already run and won't clean it up.
        if (isEnded)
            EngineObject.Destroy(guide?.SceneObject);
        else
        {
            skillGuide = guide;
            hasNoGuide = guide == null;
        }
    }

    // Each picture.

    public void UpdateProcess()
    {
        // The camera is checked first because the ray under the finger needs it. All three cases
        // put the card back instead of using it. In IsUseless a missing card manager doesn't count
        // as unable to pay.
        if (Camera.Main == null || hasNoGuide || IsUseless())
        {
            EndBulletTime(false);
            return;
        }
        // Comes before the wait for the guide, so the circles already show while it loads.
        ShowAreas();
        if (NeedsGuide && skillGuide == null)
            return;
        var finger = InputWrapper.GetInputPosition();
        // Once set, the press lasts until the touch is lifted over a button or taken away. Only
        // SkillTouchDefender blocks it, so a touch that begins on the card itself starts the aim.
        isPressed |= InputWrapper.GetTouchDown() && !IsOverButton(finger);
        if (!isPressed)
        {
            // Until somebody presses, the guide waits at the user's own place.
            Guide(CasterPosition);
            return;
        }
        // Null means no valid aim and hides the guide; a real position both shows and moves it.
        var canUse = InputWrapper.GetTouchCount() > 0 && CanUseInput(out var aimed, finger) ? aimed : (Vec3?)null;
        Guide(canUse);
        // The lift is asked first, so that it counts as a release even if no touch is left in the
        // same picture.
        if (InputWrapper.GetTouchUp())
            Release(canUse != null, finger);
        else if (InputWrapper.GetTouchCount() == 0)
            // The touch was taken away, not lifted.
            isPressed = false;
    }

    private void Guide(Vec3? aimed)
    {
        // Hiding makes the guide dirty, so the first aim after it is worked out anew even if it is
        // the same one.
        skillGuide?.Active(aimed != null);
        if (aimed is Vec3 place)
            skillGuide?.UpdatePosition(WithinRange(place));
    }

    /// <summary>What lies beyond the skill's reach is drawn back onto its edge.</summary>
    private Vec3 WithinRange(Vec3 aimed)
    {
        var (caster, range) = (CasterPosition, MathHelper.ToMeter(skillCard.Action.Range));
        var way = (Vector3)aimed - caster;
        if (way.Length() <= range)
            return aimed;
        // The length is above the range here, so with a range of zero or more the division never
        // meets zero. With a range of 10 metres, an aim 20 metres away is drawn back to 10 in the
        // same direction.
        var place = caster + way / way.Length() * range;
        return new Vec3(place.X, place.Y, place.Z);
    }

    /// <summary>The card can't be played any more.</summary>
    private bool IsUseless() =>
        skillCardManager?.CanPay(skillCard) == false
        || skillCard is CharacterSkillCard { Character: var owner } && !owner.IsUseSkillAvailableStatus(skillCard.BehaviorType)
        || skillCard.State == SkillCardState.Disabled
        || Scene.BattleState is BattleSceneState.Ending or BattleSceneState.ShowResult;

    /// <summary>Where the stage allows skills only here and there, circles show it.</summary>
    private void ShowAreas()
    {
        foreach (var area in TemporaryCanUseSkillAreas)
        {
            if (IsShown(area))
                continue;
            // Loaded when the first area needs a circle, then kept for the others.
            temporaryCanUseSkillAreaResource ??= ResourceService.LoadSync<SceneObject>(AreaTemplate);
            if (temporaryCanUseSkillAreaResource == null)
                return;
            var circle = SceneObject.Instantiate(temporaryCanUseSkillAreaResource);
            if (circle.GetComponent<CircleLineRenderer>() is CircleLineRenderer line)
                line.Radius = MathHelper.ToMeter(area.Radius);
            circle.Transform.Position = area.Position;
            // An area that hides its visual still gets an inactive circle, so that IsShown finds
            // it and no new one is made in the next picture.
            circle.SetActive(!area.IsHideVisual);
            currentTemporaryCanUseSkillAreaVisuals.Add((area, circle));
        }
        if (currentTemporaryCanUseSkillAreaVisuals.Count > 0)
            RemoveGoneCircles();
    }

    private bool IsShown(TemporaryCanUseSkillArea area)
    {
        foreach (var shown in currentTemporaryCanUseSkillAreaVisuals)
            if (shown.Area == area)
                return true;
        return false;
    }

    private void RemoveGoneCircles() => RemoveCircles(shown => !TemporaryCanUseSkillAreas.Contains(shown.Area));

    private void RemoveCircles(Predicate<(TemporaryCanUseSkillArea Area, SceneObject Circle)> isGone)
    {
        // The objects are destroyed before their entries go, since the list holds the reference
        // needed for it. The condition is asked twice for each entry and must give the same answer
        // both times.
        foreach (var shown in currentTemporaryCanUseSkillAreaVisuals)
            if (isGone(shown))
                EngineObject.Destroy(shown.Circle);
        currentTemporaryCanUseSkillAreaVisuals.RemoveAll(isGone);
    }

    // The finger lifts.

    private void Release(bool canUse, Vector3 finger)
    {
        // The message is only for skills that need an aim; one that chooses its own targets can't
        // have an invalid one.
        if (NeedsAim && !canUse)
            TaskManager.Instance.GetTask<ToastTask>()?.ShowToast("Combat_SkillCancel_Drag_InvalidTarget");
        // A button leaves the aiming phase open. A card doesn't count as a button, so lifting over
        // one makes the use fail and puts the card back.
        if (IsOverButton(finger))
            // The card is kept in mind: the next touch aims again.
            isPressed = false;
        else
            EndBulletTime(NeedsAim ? canUse && UseAimed() : !IsOverUI(out _, finger) && UseUnaimed());
    }

    private bool UseAimed()
    {
        // Reached only when NeedsAim is true, and UpdateProcess has by then waited for the guide,
        // so both exist.
        var (guide, process) = (skillGuide!, skillGuide!.MainProcess!);
        // Asked before targets, place and direction are read, so those are taken from the guide as
        // it stands after this call.
        if (!process.CanUseSkillAndFinalGuideTransform())
            return false;
        var targets = guide.GetMainTargetList();
        // Only a skill that aims at targets must have found one; others may go on with an empty or
        // null list.
        if (skillCard.CandidateRule.TargetingType == TargetingType.Target && targets is not { Count: > 0 })
            return false;
        // Copied into locals so that the entry below doesn't touch the guide, which EndBulletTime
        // destroys afterwards.
        var (input, place, direction) = (process.ValidInput, MathHelper.ConvertToVisual(guide.Position2D, guide.Transform.Position.Y),
            FindDirection(guide));
        Scene.LogicComponent.Enter(entry =>
            entry.UseCard(skillCard, input, place, direction, targets, autoTargeting: false, isAutoUse: false, isIgnoreCoolTime: false));
        return true;
    }

    /// <summary>The battle chooses its targets.</summary>
    private bool UseUnaimed()
    {
        Scene.LogicComponent.Enter(entry =>
            entry.UseCard(skillCard, default, default, default, null, autoTargeting: true, isAutoUse: false, isIgnoreCoolTime: false));
        return true;
    }

    /// <summary>From the user to the aim; an aim at the user herself looks as the guide does.</summary>
    private Vec3 FindDirection(SkillGuide guide)
    {
        var caster = skillCard.OwnerEntity.Position2D;
        var way = guide.Position2D - caster;
        // The entity's own offset is taken off first, so a guide that stands just at that offset
        // counts as being at the user. Without an offset, a guide 0.02 away gives 0.0004 and uses
        // its own forward, while one 0.1 away gives 0.01 and uses the way.
        var isAtCaster = caster == Vec2.Zero
            || (way - (skillCard.Action.MainEntityData?.PositionOffset ?? Vec2.Zero)).SqrMagnitude < SameDirection;
        return MathHelper.ConvertToVisual(isAtCaster ? guide.Forward2D : way);
    }

    public void EndBulletTime(bool useSkill)
    {
        if (isEnded)
            return;
        // Set before the steps below, so a call that came back here from one of them would return
        // at once.
        isEnded = true;
        if (!useSkill)
            Scene.UIBattle?.CancelBulletTime(skillCard);
        // Takes back the SetAiming(true) of the constructor, whether or not the skill was used.
        Scene.LogicComponent.Enter(static input => input.SetAiming(false));
        Scene.EndBulletTime();
        EngineObject.Destroy(skillGuide?.SceneObject);
        skillGuide = null;
        RemoveCircles(static _ => true);
    }

    // What lies under the finger.

    public bool CanUseInput(out Vec3 position, Vector3 inputPosition) =>
        IsOverCanUseArea(out position, inputPosition) & !IsOverUI(out _, inputPosition);

    /// <summary>Cards and buttons stop an aim, unless something over them lets it through.</summary>
    public bool IsOverUI(out (bool Ignore, bool Defender, bool Card) flags, Vector3 position)
    {
        touched.Clear();
        InterfaceInput.FindAll(new Vector2(position.X, position.Y), touched);
        flags = (HasTag("IgnoreTouchDefender"), HasTag("SkillTouchDefender"), HasTag("UISkillCard"));
        // IgnoreTouchDefender anywhere under the finger outweighs both other tags. The flags are
        // filled in even when the answer is false.
        return (flags.Defender || flags.Card) && !flags.Ignore;

        bool HasTag(string tag)
        {
            foreach (var area in touched)
                if (IsWithin(area.Transform, tag))
                    return true;
            return false;
        }
    }

    private bool IsOverButton(Vector3 position) => IsOverUI(out var flags, position) && flags.Defender;

    /// <summary>A tag counts for everything below it.</summary>
    private static bool IsWithin(Transform? at, string tag)
    {
        // Climbs from the touched element through its parents until the tag is found or the top is
        // passed.
        while (at is not null && at.SceneObject.Tag != tag)
            at = at.Parent;
        return at is not null;
    }

    /// <summary>A target that the skill is meant for, or ground on which it may be used.</summary>
    public bool IsOverCanUseArea(out Vec3 position, Vector3 inputPosition)
    {
        // The position only counts when the answer is true: a later hit can still refuse after an
        // earlier one has set it.
        position = SkillGuide.InvalidPosition;
        hits.Clear();
        Physics.RaycastAll(Camera.Main!.ScreenRay(new Vector2(inputPosition.X, inputPosition.Y)), hits,
            mask: 1 << Layer.ExSkillArea | 1 << Layer.Unit | 1 << Layer.Obstacle | 1 << Layer.InGameBackGround);
        if (skillGuide?.MainProcess is
            {
                SpawnPositionType: SpawnPositionTypes.InputBattleEntity
            or SpawnPositionTypes.SkillCommandSelectedTarget
            })
            foreach (var hit in hits)
                if (FindTarget(hit.Collider.SceneObject) is BattleEntity target)
                {
                    // The aim snaps to the target's own place in the battle, not to the point that
                    // the ray hit.
                    position = MathHelper.ConvertToVisual(target.Position2D, AimHeight);
                    return true;
                }
        var canUse = false;
        foreach (var hit in hits)
        {
            var ground = hit.Collider.SceneObject;
            // Forbidden ground anywhere along the ray refuses the aim, even if a usable area was
            // found before it.
            if (skillCard.CheckCanUseSkillPoint && ground.Tag == ForbiddenGround)
                return false;
            // Units and obstacles neither allow nor refuse a place on the ground.
            if (ground.Layer != Layer.ExSkillArea)
                continue;
            var place = new Vec3(hit.Point.X, hit.Point.Y + AimHeight, hit.Point.Z);
            if (!IsAllowed(place))
                return false;
            position = place;
            canUse = true;
        }
        return canUse;
    }

    private bool IsAllowed(Vec3 place)
    {
        foreach (var area in TemporaryCanUseSkillAreas)
            if (area.IsInRange(place))
                return true;
        // With no areas listed the whole ground is allowed; with some, a place must lie within at
        // least one.
        return TemporaryCanUseSkillAreas.Count == 0;
    }

    private BattleEntity? FindTarget(SceneObject touchedObject)
    {
        var (finder, rule) = (skillGuide!.Executer.EntityTargetFinder, skillGuide.MainProcess!.TargetCandidateRule);
        // The collider may sit on a child, so the visual is sought upwards. Characters are matched
        // with the skill slot as well, obstacles by the rule alone.
        return touchedObject.GetComponentInParent<EntityVisual>() switch
        {
            CharacterVisual { Character: Character character } when finder.IsMatch(Battle, character, rule, skillCard.SkillSlot) =>
                character,
            GroundObstacleVisual { GroundObstacle: GroundObstacle obstacle } when finder.IsMatch(obstacle, rule) => obstacle,
            _ => null,
        };
    }
}
