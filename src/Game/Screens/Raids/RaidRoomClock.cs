namespace Zorv.Screens;

/// <summary>Counts down the time that a raid's room has left. Each row, chart and popup that shows a room has one of its own.</summary>
public sealed class RaidRoomClock
{
    /// <summary>The server closes the room first, so that it has an answer when the end is told.</summary>
    private static readonly TimeSpan Grace = TimeSpan.FromSeconds(1);

    private Label label = null!;
    private ContentType contentType;
    private int shownSecond;
    private bool isOver;

    /// <summary>Null while none is shown.</summary>
    public RaidDB? Room { get; private set; }

    /// <summary>Without a room nothing is counted and the label is hidden with what holds it.</summary>
    public void Show(Label label, SceneObject holder, RaidDB? room, ContentType contentType)
    {
        this.label = label;
        Room = room;
        this.contentType = contentType;
        isOver = false;
        holder.SetActive(room != null);
        if (room != null)
            ShowTime(room.End - ServerClock.Now);
    }

    public void Update()
    {
        if (Room == null)
            return;
        var left = Room.End - ServerClock.Now;
        if (left < -Grace)
        {
            if (!isOver)
                ShowTime(TimeSpan.Zero);
            isOver = true;
            UIRaidBossInfo.AnnounceEnd(Room, contentType);
        }
        else if (left.Seconds != shownSecond)
        {
            ShowTime(left);
        }
    }

    private void ShowTime(TimeSpan left)
    {
        shownSecond = left.Seconds;
        label.Text = RaidTexts.Clock(left < TimeSpan.Zero ? TimeSpan.Zero : left);
    }
}
