/*
 * Counts down to an end time taken from a raid or room, and swaps to a time-over object once it
 * has passed. SetData stores the end and picks the starting state. While Activate has switched it
 * on, Update compares that end with ServerClock and rewrites a label when the seconds change.
 * After time over it rests until SetData is called again.
 */
using System.Globalization;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>How long the room of a raid or of a race against the clock stays open; the battle's pause doesn't hold it.</summary>
public sealed class UIPause_Roomtime : Behaviour
{
    private const double RedSeconds = 600;

    [Bind] public Label TimeNum = null!;
    [Bind] public Label TimeNumRed = null!;
    [Bind] public SceneObject NormalObject = null!;
    [Bind] public SceneObject TimeoverObject = null!;

    private DateTime endTime;
    private int lastRemainTimeSec = -1;
    private bool isActive, isTimeEnd;

    public void Activate(bool active)
    {
        isActive = active;
        // Only the width goes to zero; the object stays active, so Update has to check isActive
        // itself.
        Transform.LocalScale = new Vector3(active ? 1 : 0, Transform.LocalScale.Y, Transform.LocalScale.Z);
    }

    public void SetData(RaidDB raid) => SetEnd(raid.End);

    public void SetData(TimeAttackDungeonRoomDB room) => SetEnd(room.EndDate);

    private void SetEnd(DateTime end)
    {
        endTime = end;
        lastRemainTimeSec = -1;
        ShowOver(ServerClock.Now > end);
    }

    private void ShowOver(bool isOver)
    {
        isTimeEnd = isOver;
        NormalObject.SetActive(!isOver);
        TimeoverObject.SetActive(isOver);
    }

    protected override void Update()
    {
        if (!isActive || isTimeEnd)
            return;
        var remaining = endTime - ServerClock.Now;
        // Between 0 and -1 s the clamp below still shows 00:00; the time-over object comes after
        // that second.
        if (remaining < TimeSpan.FromSeconds(-1))
        {
            ShowOver(true);
            return;
        }
        if (remaining < TimeSpan.Zero)
            remaining = TimeSpan.Zero;
        if (remaining.Seconds == lastRemainTimeSec)
            return;
        lastRemainTimeSec = remaining.Seconds;
        var isLate = remaining.TotalSeconds <= RedSeconds;
        TimeNum.SceneObject.SetActive(!isLate);
        TimeNumRed.SceneObject.SetActive(isLate);
        (isLate ? TimeNumRed : TimeNum).Text = remaining.ToString(remaining.TotalHours < 1 ? @"mm\:ss" : @"hh\:mm\:ss",
            CultureInfo.InvariantCulture);
    }
}
