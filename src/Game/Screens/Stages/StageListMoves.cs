/*
 * Scrolls a stage list until a chosen row stands at its top, at once or with a spring, and
 * animates a row out of the list. Both kinds of move take their distance from WayTo, where zero
 * means that nothing needs to move. The coroutines share one bounded wait for the spring, and
 * CoTakeOut first runs CoMoveTo so that the row is in view before it fades.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Brings a stage of a list into view, and lets one leave it.</summary>
internal static class StageListMoves
{
    private const float LongestSpring = 2;

    /// <summary>How far the list must move for the row to stand at its top.</summary>
    private static Vector3 WayTo(ScrollView list, UIStageSelectItemActive row)
    {
        if (!list.ShouldMoveVertically)
            return default;
        var region = list.Panel.FinalRegion;
        var top = region.Top - (list.Panel.Clipping == Clipping.Soft ? list.Panel.ClipSoftness.Y : 0);
        var way = new Vector2(0, top - Widget.BoxOf(row.Transform, list.Transform).Top);
        if (way.LengthSquared() < 0.1f)
            return default;
        // Near the end of the list a row can't reach the top, so what the panel would push back is
        // added: a way of 120 with a push of -30 gives 90.
        var back = list.Panel.ConstrainOffset(list.Bounds.Moved(way));
        way.Y += MathF.Abs(back.Y) > 0.3f ? back.Y : 0;
        return new Vector3(0, MathF.Round(way.Y), 0);
    }

    public static void JumpTo(ScrollView list, UIStageSelectItemActive row)
    {
        if (WayTo(list, row) is var way && way != default)
            list.MoveRelative(way);
    }

    /// <summary>To the stage that was just fought, or else to the first that is new.</summary>
    public static void JumpToNext(ScrollView list, List<UIStageSelectItemActive> rows, CampaignSubStageSaveDB? fought, Func<long, bool> isPlayed)
    {
        // If the fought stage isn't among the open rows, the first unplayed one is taken, and if
        // all of them were played, the last.
        var open = rows.FindAll(static row => row.isOpen);
        if ((open.Find(row => row.StageInfo!.UniqueId == fought?.StageUniqueId) ?? open.Find(row => !isPlayed(row.StageInfo!.UniqueId))
            ?? open.LastOrDefault()) is UIStageSelectItemActive next)
            JumpTo(list, next);
    }

    public static IEnumerator CoMoveTo(ScrollView list, UIStageSelectItemActive row)
    {
        if (WayTo(list, row) is var way && way == default)
            yield break;
        var target = list.Transform.LocalPosition + way;
        list.SpringTo(target, 10);
        yield return CoWaitForSpring(list);
        // Still springing means that the time ran out; the rest of the way is then made in one
        // step.
        if (!list.IsSpringing)
            yield break;
        list.DisableSpring();
        list.MoveRelative(target - list.Transform.LocalPosition);
    }

    private static IEnumerator CoWaitForSpring(ScrollView list)
    {
        for (var waited = 0f; list.IsSpringing && waited < LongestSpring; waited += Time.UnscaledDelta)
            yield return null;
    }

    /// <summary>The row fades, and those below it move up, one after the other.</summary>
    public static IEnumerator CoTakeOut(ScrollView list, Grid grid, UIStageSelectItemActive row)
    {
        yield return CoMoveTo(list, row);
        var rows = grid.GetComponentsInChildren<UIStageSelectItemActive>();
        var place = rows.IndexOf(row);
        yield return new WaitSeconds(row.Disappear() * 0.6667f);
        var longest = 0f;
        for (var i = place + 1; i < rows.Count; i++)
        {
            var from = rows[i].Transform.LocalPosition;
            // Each row starts a thirtieth of a second after the one above it (0, 0.033, 0.067), so
            // the value kept at the end is that of the row that starts last.
            longest = rows[i].MoveUp((i - place - 1) / 30f, from, from + new Vector3(0, grid.Cell.Y, 0));
        }
        yield return new WaitSeconds(longest);
        if (row != null)
            row.SceneObject.SetActive(false);
        list.InvalidateBounds();
        if (list.RestrictWithinBounds(instant: false))
            yield return CoWaitForSpring(list);
        list.DisableSpring();
    }
}
