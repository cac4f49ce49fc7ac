using System.Collections;

namespace Zorv.Screens;

/// <summary>Greets the player once a day: each book that is due shows what its days bring, and a touch gets today's stamp.</summary>
public sealed class UIAttendance : AttendanceBoard
{
    private const int LongBook = 20;
    private const float StampSeconds = 1, TurnSeconds = 0.3f;

    [Bind] public AttendanceRewardSet NormalSet = null!, EventSet = null!, EventSet_20Days = null!, Event20DaysSet = null!;
    [Bind] public SpineChatDialogContainer spineContainer = null!;

    private readonly Queue<AttendanceBookReward> queue = [];
    private bool hadLongEvent;

    /// <summary>Countdowns have a screen of their own.</summary>
    public void Set(IEnumerable<AttendanceBookReward> rewards)
    {
        Complete = hadLongEvent = false;
        queue.Clear();
        foreach (var book in rewards.Where(static book => book.Type != AttendanceType.EventCountDown)
            .OrderBy(static book => book.DisplayOrder))
            queue.Enqueue(book);
        ShowNext();
    }

    private AttendanceRewardSet SetFor(AttendanceBookReward book) => book.Type switch
    {
        AttendanceType.Event20Days => Event20DaysSet,
        AttendanceType.Event => book.BookSize == LongBook ? EventSet_20Days : EventSet,
        _ => NormalSet,
    };

    /// <summary>Two books may share a set, so each is filled in when its turn comes.</summary>
    private AttendanceRewardSet? ShowNext()
    {
        foreach (var set in new[] { NormalSet, EventSet, EventSet_20Days, Event20DaysSet })
            set.SceneObject.SetActive(false);
        if (!queue.TryPeek(out var book))
            return null;
        var next = SetFor(book);
        next.SceneObject.SetActive(true);
        next.Set(book);
        return next;
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return new Answer(spineContainer.InitSpine);
        // A touch anywhere asks for the stamp.
        spineContainer.SetSpineCollider(false);
    }

    protected override IEnumerator CoPlay()
    {
        while (!Complete && ShowNext() is AttendanceRewardSet set)
        {
            Greet(set);
            yield return CoAwaitTap();
            if (CloseSample())
                yield break;
            var task = NetworkTaskManager.Send(new AttendanceRewardNetworkTask
            {
                Req = new() { DayByBookUniqueId = new() { [set.Book.UniqueId] = AttendanceRewardSet.DayOf(set.Book) } },
            });
            yield return task;
            if (!task.IsAnswered)
            {
                // Not each time that she comes back to the lobby: the next login offers it again.
                ZorvAccount.Instance.Attendance.AttendanceBookRewards.Clear();
                break;
            }
            queue.Dequeue();
            set.Stamp();
            yield return new WaitRealSeconds(StampSeconds);
            if (UIManager.Instance.IsOpened<UIRewardPopup>())
            {
                while (UIManager.Instance.IsOpened<UIRewardPopup>())
                    yield return null;
                // The gift lay over the board: now the stamp is seen, too.
                set.Stamp();
                yield return new WaitRealSeconds(StampSeconds);
            }
            if (queue.TryPeek(out var next) && ChangeUIAni is ClipPlayer turn && turn != null)
            {
                Utility.PlayAnimation(turn, TurnTo(next), false);
                yield return new WaitRealSeconds(TurnSeconds);
            }
        }
        Complete = true;
    }

    /// <summary>The clip that leads to the next book; the first half of it takes the last one away.</summary>
    private string TurnTo(AttendanceBookReward next)
    {
        var wasLong = hadLongEvent;
        hadLongEvent |= next is { Type: AttendanceType.Event, BookSize: LongBook };
        return next switch
        {
            { Type: AttendanceType.Event20Days } => wasLong ? "UIAni_Attend_Event_2nd_02" : "UIAni_Attend_Event2",
            { Type: AttendanceType.Event, BookSize: LongBook } => "UIAni_Attend_Event_2nd_01",
            _ => "UIAni_Attend_Event",
        };
    }

    private void Greet(AttendanceRewardSet set)
    {
        if (spineContainer.ChatDialog is not ChatDialog dialog)
            return;
        dialog.Init(set.Excel.DialogCategory, spineContainer.CharacterId, DialogCondition.Enter, spineContainer.SpineCharacter);
        dialog.StartDialog(true);
    }

    public override void Sample()
    {
        SampleAccount.Fill().AccountInfo.AccountDB ??= new AccountDB { CreateDate = ServerClock.Now.AddDays(-2) };
        var book = DataManager.Need<AttendanceData>().All.OrderBy(static book => book.DisplayOrder).First();
        var attended = Enumerable.Range(1, 2).ToDictionary(static day => (long)day, static day => ServerClock.Now.AddDays(day - 3));
        ZorvAccount.Instance.Attendance.Sync([book], [new() { AttendanceBookUniqueId = book.UniqueId, AttendedDay = attended }]);
        Set([book]);
    }
}
