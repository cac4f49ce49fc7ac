/*
 * Keeps the lists of allies and enemies to be framed and measures them for the camera logics.
 * `UpdateCameraTargets` drops those who are gone and notes which enemies are engaged; the bounds
 * and `GetMaxDistance` then read that state. `SetMaxZoomProjectionMatrix` has to be called before
 * it, since enemies are tested against that view. Exclusions are kept by command id, so they also
 * reach enemies registered later.
 */
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>What a camera logic frames: allies while they live, enemies while they fight and shortly after.</summary>
public sealed class CameraTargetManager
{
    /// <summary>
    /// Weapon range is counted in hundredths of a unit, so 750 reaches 7.5.
    /// </summary>
    private const float Hundredths = 0.01f, TargetMargin = 0.05f;

    private readonly List<CharacterVisual> allies = [];
    private readonly List<CameraTarget> targets = [];
    private readonly List<string> commandIdsToExclude = [];
    private Matrix4x4 maxZoomCameraVP;

    public bool IsValid => allies.Count > 0;

    public void RegisterAlly(CharacterVisual visual)
    {
        // Summoned and hallucinated fighters never widen the picture, and registering someone
        // twice has no effect.
        if (visual.Character?.TacticEntityType is not (TacticEntityType.Summoned or TacticEntityType.Hallucination)
            && !allies.Contains(visual))
            allies.Add(visual);
    }

    public void RegisterTarget(Camera camera, CharacterVisual visual)
    {
        foreach (var target in targets)
            if (target.Actor == visual)
                return;
        var added = new CameraTarget(camera, visual);
        // Applies exclusions that were ordered before this enemy was registered.
        added.IsExcluded = commandIdsToExclude.Exists(added.HasCommandId);
        targets.Add(added);
    }

    public void ReleaseCharacter(CharacterVisual visual) => allies.Remove(visual);

    public void ExcludeTargets(IEnumerable<string> ids)
    {
        foreach (var id in ids)
        {
            commandIdsToExclude.Add(id);
            foreach (var target in targets)
                target.Exclude(id);
        }
    }

    public void IncludeTargets(IEnumerable<string> ids)
    {
        foreach (var id in ids)
        {
            commandIdsToExclude.Remove(id);
            foreach (var target in targets)
                target.Include(id);
        }
    }

    public void Clear()
    {
        allies.Clear();
        targets.Clear();
        commandIdsToExclude.Clear();
    }

    public void SetMaxZoomProjectionMatrix(in Matrix4x4 matrix) => maxZoomCameraVP = matrix;

    /// <summary>Once a frame.</summary>
    public void UpdateCameraTargets()
    {
        // Runs backwards so that removal doesn't skip an entry. `Update` has to read `IsAimed`
        // before it is cleared; the ally loop below then sets it for the next call, so aim counts
        // one update later.
        for (var i = targets.Count - 1; i >= 0; i--)
        {
            if (targets[i].Update(maxZoomCameraVP))
                targets.RemoveAt(i);
            else
                targets[i].IsAimed = false;
        }
        for (var i = allies.Count - 1; i >= 0; i--)
        {
            var ally = allies[i];
            if (ally == null || ally.Character is not { Alive: true } character)
            {
                allies.RemoveAt(i);
                continue;
            }
            // Stays in the list, and so in the bounds, but aims at nobody.
            if (!ally.SceneObject.ActiveInHierarchy || !character.HasMainTarget)
                continue;
            var range = character.CurrentStat[StatType.WeaponRange] * Hundredths;
            foreach (var target in targets)
                if (target.Actor.Character == character.TargetContainer.MainTarget)
                {
                    // Gathers over all allies, so one out of range can't undo another's aim.
                    // Squares are compared to spare the root.
                    target.IsAimed |= Vector3.DistanceSquared(target.Actor.Transform.Position, ally.Transform.Position) <= range * range;
                    break;
                }
        }
    }

    public bool HasActiveTarget
    {
        // Stops at the first active enemy, so the timers of those after her don't run down here.
        get
        {
            foreach (var target in targets)
                if (target.IsActive)
                    return true;
            return false;
        }
    }

    public Vector3 GetAlliesMaxPosition()
    {
        // Negative infinity is the neutral start: with no ally it is returned as it is, so check
        // `IsValid` first.
        var most = new Vector3(float.NegativeInfinity);
        foreach (var ally in allies)
            most = Vector3.Max(most, ally.Transform.Position);
        return most;
    }

    public Vector3 GetAlliesMinPosition()
    {
        var least = new Vector3(float.PositiveInfinity);
        foreach (var ally in allies)
            least = Vector3.Min(least, ally.Transform.Position);
        return least;
    }

    public Vector3 GetTargetsMaxPosition()
    {
        // With no active enemy this stays at negative infinity, which a following `Vector3.Max`
        // with the allies' bounds ignores.
        var most = new Vector3(float.NegativeInfinity);
        foreach (var target in targets)
            if (target.IsActive)
                most = Vector3.Max(most, target.WorldPosition);
        return most;
    }

    public Vector3 GetTargetsMinPosition()
    {
        var least = new Vector3(float.PositiveInfinity);
        foreach (var target in targets)
            if (target.IsActive)
                least = Vector3.Min(least, target.WorldPosition);
        return least;
    }

    /// <summary>How much of the screen the framed ones take; at 0.5 the outermost stands on its margin.</summary>
    public float GetMaxDistance(Camera camera, float leftMargin, float bottomMargin)
    {
        // Width lost at each side to the safe area: a factor of 0.9 gives 0.05.
        var safe = 0.5f - 0.5f * ScreenService.SafeAreaScaleFactor;
        var side = Math.Max(leftMargin, safe);
        // Scales the offset from the middle so that the margin gives 0.5. With a side of 0.1 it is
        // 1.25, and an ally at X 0.1 gives 0.4 * 1.25 = 0.5. The side has to stay below 0.5.
        var across = side / (0.5f - side) + 1;
        var most = 0f;
        foreach (var ally in allies)
        {
            var at = camera.WorldToViewport(ally.Transform.Position);
            var down = 0.5f - at.Y;
            // The left margin holds for both sides, the bottom margin only below the middle: at
            // 0.2, an ally at Y 0.2 gives 0.3 + 0.3 * 0.2 / 0.3 = 0.5. Above the middle `down` is
            // negative and never wins.
            most = Math.Max(most, Math.Max(across * MathF.Abs(at.X - 0.5f), down + down * bottomMargin / (0.5f - bottomMargin)));
        }
        foreach (var target in targets)
        {
            if (!target.IsActive)
                continue;
            var at = camera.WorldToViewport(target.WorldPosition);
            // Enemies count towards the right and upper edges only. With `safe` at 0.05, one at X
            // 0.9 gives 0.05 + 0.9 + 0.05 - 0.5 = 0.5.
            most = Math.Max(most, Math.Max(safe + at.X + TargetMargin, at.Y + TargetMargin) - 0.5f);
        }
        return most;
    }

    public Vector3 GetMostLeftAllyViewportPosition(Camera camera)
    {
        // The answer when there are no allies; the first ally replaces it wherever she stands.
        var left = new Vector3(0.1f, 0.5f, 1);
        for (var i = 0; i < allies.Count; i++)
            if (camera.WorldToViewport(allies[i].Transform.Position) is var at && (i == 0 || at.X < left.X))
                left = at;
        return left;
    }

    /// <summary>An enemy that may be worth framing.</summary>
    public sealed class CameraTarget
    {
        /// <summary>Seconds for which she stays in the picture after her fight.</summary>
        private const float deadTime = 3;

        private readonly Vector3 hpBarOffset;
        private float timeMargin;
        private bool isPositionNaN, isActorEngaged, isInViewport;

        public CameraTarget(Camera mainCamera, CharacterVisual actor)
        {
            MainCamera = mainCamera;
            Actor = actor;
            var height = DataManager.Get<CharacterData>()?.TryGetCharacterData(actor.Character?.CharacterId ?? 0, out var row) == true
                ? row.HpBarHeight : 0;
            var floater = actor.Floater is Transform point && point != null ? point.Position.Y - actor.Transform.Position.Y : 0;
            // Measured once at registration: the table's bar height, or 0 without a row, plus how
            // far the floater stands above the actor.
            hpBarOffset = new Vector3(0, height + floater, 0);
        }

        public Camera MainCamera { get; }
        public CharacterVisual Actor { get; }
        public Vector3 WorldPosition { get; private set; }

        /// <summary>By an ally that can reach her.</summary>
        public bool IsAimed { get; set; }
        public bool IsExcluded { get; set; }

        /// <summary>Runs down with every reading while she doesn't fight.</summary>
        private bool isAlive
        {
            get
            {
                if (Actor == null || !Actor.ActiveAndEnabled || Actor.Character is not Character character
                    || !character.IsInFight || !isInViewport || character.CurrentBehavior == BehaviorType.MoveToFormationBeacon)
                    return false;
                // Starts at zero, so an enemy who was never engaged doesn't count. The early
                // return above leaves the timer untouched.
                timeMargin = isActorEngaged ? deadTime : timeMargin - Time.Delta;
                return timeMargin > 0;
            }
        }

        /// <summary>
        /// Reading this has a side effect: `isAlive` comes first and may run the timer down, even
        /// for an excluded enemy. Two reads in one frame can differ.
        /// </summary>
        public bool IsActive => isAlive && !isPositionNaN && !IsExcluded;

        /// <summary>True when she is gone.</summary>
        public bool Update(in Matrix4x4 maxZoomVP)
        {
            if (Actor == null || !Actor.ActiveAndEnabled)
                return true;
            WorldPosition = Actor.Transform.Position + hpBarOffset;
            isPositionNaN = float.IsNaN(WorldPosition.X + WorldPosition.Y + WorldPosition.Z);
            isActorEngaged = IsAimed || Actor.Character?.HasMainTarget == true;
            var clip = Vector4.Transform(new Vector4(WorldPosition, 1), maxZoomVP);
            // Dividing by W gives -1 to 1 from the left edge to the right; height isn't tested.
            isInViewport = MathF.Abs(clip.X / clip.W) <= 1;
            return false;
        }

        public bool HasCommandId(string id) => Actor != null && Actor.Character?.CommandIdList.Contains(id) == true;

        /// <summary>
        /// A matching id clears the flag, any other leaves it alone.
        /// </summary>
        public void Include(string id) => IsExcluded &= !HasCommandId(id);

        public void Exclude(string id) => IsExcluded |= HasCommandId(id);
    }
}
