/*
 * Shows one number or word over an entity in battle, such as damage, healing or a miss.
 * PlayDamageFloater calls Style before Place, because the size measured there is what the search
 * for a free spot works with, and then starts the clip. End hands the floater to the caller's
 * callback, either when the clip is over or when another floater needs the room.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>
/// One number on its short way. It stays away from the others, and takes the place of older ones where there is no room left.
/// </summary>
public sealed class DamageFloater : Behaviour
{
    /// <summary>Places that are tried, each a little farther out.</summary>
    private const int Tries = 80;

    /// <summary>Between two, whose outlines and first leap take room too.</summary>
    private static readonly Vector2 Gap = new(24, 0);

    /// <summary>Rises while it is seen.</summary>
    [Bind] public SceneObject number = null!;
    [Bind] public Label normalLabel = null!;
    [Bind] public Label resistLabel = null!;
    [Bind] public Label weakLabel = null!;
    [Bind] public Label effectiveLabel = null!;
    [Bind] public Label healLabel = null!;
    [Bind] public ClipPlayer animator = null!;
    [Bind] public SceneObject weakIcon = null!;
    [Bind] public SceneObject resistIcon = null!;
    [Bind] public SceneObject criticalWeakIcon = null!;
    [Bind] public SceneObject criticalNormalIcon = null!;
    [Bind] public SceneObject criticalResistIcon = null!;
    [Bind] public SceneObject criticalEffectiveIcon = null!;
    [Bind] public SceneObject missIcon = null!;
    [Bind] public SceneObject blockIcon = null!;
    [Bind] public SceneObject immuneIcon = null!;

    /// <summary>
    /// The running clip's routine, which lives on UIManager and not on this object; null when none
    /// is running.
    /// </summary>
    private Routine? playing;
    private Action<DamageFloater>? endAction;

    /// <summary>What is covered around its place, in units of the screen.</summary>
    private Vector2 center, size;

    /// <summary>
    /// The area covered at this moment. It counts how far the number has risen, so an older floater
    /// that has moved up frees the place where it began.
    /// </summary>
    private Box2 Box
    {
        get
        {
            var (place, risen) = (Transform.LocalPosition, number.Transform.LocalPosition.Y);
            return Box2.Around(center + new Vector2(place.X, place.Y + risen), size);
        }
    }

    public void PlayDamageFloater(EntityVisual visual, FontType fontType, long amount, Action<DamageFloater> endAction,
        List<DamageFloater> others)
    {
        this.endAction = endAction;
        // Has to come before Place, since Box adds this height and a floater used again would
        // still carry the rise of its last clip.
        number.Transform.LocalPosition = Vector3.Zero;
        Style(fontType, amount);
        Place(visual, others);
        // A cover counts as the player's while Group01 occupies it. The side only chooses between
        // the two damage clips; healing has one for both.
        var isOfPlayer = visual is CharacterVisual { Character: Character fighter } ? fighter.GroupTag == GroupTag.Group01
            : visual is GroundObstacleVisual { GroundObstacle: GroundObstacle cover } && cover.IsOccupiedByPlayer(GroupTag.Group01);
        var clip = fontType == FontType.Heal ? "UIAni_Damage_Heal" : isOfPlayer ? "UIAni_Damage_Normal" : "UIAni_Damage_Normal_Enemy";
        playing = UIManager.Instance.StartRoutine(Play(clip));
    }

    private IEnumerator Play(string clip)
    {
        animator.Play(clip);
        yield return new WaitSeconds(animator[clip]?.Length ?? 0);
        // Cleared before End, so that End does not stop the very routine that is calling it.
        playing = null;
        // The routine can outlive this object, which may have been destroyed during the wait.
        if (this != null)
            End();
    }

    private void End()
    {
        // When another floater's Place calls this, the clip is still running and would otherwise
        // end the floater a second time.
        UIManager.Instance.StopRoutine(playing);
        playing = null;
        endAction?.Invoke(this);
    }

    private void Place(EntityVisual visual, List<DamageFloater> others)
    {
        var type = visual is CharacterVisual ? visual.BattleEntity!.TacticEntityType : TacticEntityType.Obstacle;
        var row = DataManager.Need<CharacterData>().GetFloaterCommon(type);
        Transform.Position = UIService.WorldToUIPoint(visual.Floater!.Position, UIManager.Instance.CurrentCamera);
        var middle = Transform.LocalPosition + new Vector3(row.FloaterOffsetPosX, row.FloaterOffsetPosY, 0);
        var (best, leastCovered) = (middle, float.MaxValue);
        // The reach grows with each try: with a range of 40 units, try 40 strays up to 20 and try
        // 80 up to 40. The first spot that covers nothing ends the search; failing that, the least
        // covered one is kept.
        for (var i = 1; i <= Tries && leastCovered > 0; i++)
        {
            var (x, y) = (row.FloaterRandomPosRangeX * i / Tries, row.FloaterRandomPosRangeY * i / Tries);
            Transform.LocalPosition = middle + new Vector3(SceneRandom.Next(-x, x), SceneRandom.Next(-y, y), 0);
            var covered = 0f;
            foreach (var other in others)
                covered += other == this ? 0 : Covered(Box, other.Box);
            if (covered < leastCovered)
            {
                best = Transform.LocalPosition;
                leastCovered = covered;
            }
        }
        Transform.LocalPosition = best;
        // Runs only when no try found a free spot. It goes backwards because End calls out, and
        // the callback may take that floater from the list.
        for (var i = others.Count - 1; i >= 0 && leastCovered > 0; i--)
            if (others[i] != this && Covered(Box, others[i].Box) > 0)
                others[i].End();
    }

    /// <summary>
    /// The shared area of two boxes. Each side is held at 0 or above, as two negative overlaps
    /// would multiply to a positive area. Boxes that share 4 units across and 5 upwards give 20.
    /// </summary>
    private static float Covered(Box2 one, Box2 other) =>
        Math.Max(0, Math.Min(one.Right, other.Right) - Math.Max(one.Left, other.Left)) * Math.Max(0,
            Math.Min(one.Top, other.Top) - Math.Max(one.Bottom, other.Bottom));

    internal void Style(FontType type, long amount)
    {
        var shown = type switch
        {
            FontType.Damage or FontType.Critical => normalLabel,
            FontType.Heal => healLabel,
            FontType.DamageResist or FontType.CriticalResist => resistLabel,
            FontType.DamageWeak or FontType.CriticalWeak => weakLabel,
            FontType.Effective or FontType.CriticalEffective => effectiveLabel,
            _ => null,
        };
        foreach (var label in new[] { normalLabel, resistLabel, weakLabel, effectiveLabel, healLabel })
            label.SceneObject.SetActive(label == shown);
        if (shown != null)
            shown.Text = $"{Math.Abs(amount)}";
        weakIcon.SetActive(type is FontType.DamageWeak or FontType.CriticalWeak);
        resistIcon.SetActive(type is FontType.DamageResist or FontType.CriticalResist);
        criticalNormalIcon.SetActive(type == FontType.Critical);
        criticalWeakIcon.SetActive(type == FontType.CriticalWeak);
        criticalResistIcon.SetActive(type == FontType.CriticalResist);
        criticalEffectiveIcon.SetActive(type == FontType.CriticalEffective);
        missIcon.SetActive(type == FontType.Miss);
        blockIcon.SetActive(type == FontType.Block);
        immuneIcon.SetActive(type == FontType.Immune);
        // Matters only when no number is shown; the word itself is then measured in its place.
        var word = type switch { FontType.Miss => missIcon, FontType.Block => blockIcon, _ => immuneIcon };
        center = Vector2.Zero;
        size = (shown != null ? shown : word.GetComponent<Label>()!).PrintedSize + Gap;
        // A word above the number needs room as well.
        var above = weakIcon.ActiveSelf ? weakIcon : resistIcon;
        if (!above.ActiveSelf || above.GetComponent<Label>() is not Label caption)
            return;
        var (top, bottom) = (caption.Transform.LocalPosition.Y + caption.PrintedSize.Y / 2, -size.Y / 2);
        // The box grows upwards from the number's lower edge. A number 20 high has its bottom at
        // -10; a caption 10 high at height 25 has its top at 30, so the box is 40 high around a
        // center of 10.
        size = new Vector2(Math.Max(size.X, caption.PrintedSize.X), top - bottom);
        center.Y = (top + bottom) / 2;
    }
}
