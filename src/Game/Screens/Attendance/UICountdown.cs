using System.Collections;

namespace Zorv.Screens;

/// <summary>Counts the days to an event, each with a face of its own.</summary>
public class UICountdown : AttendanceBoard
{
    /// <summary>In which the rewards appear after the answer.</summary>
    private const float RewardSeconds = 1;

    [Bind]
    public Picture SchoolBanner = null!, DecoBackground1 = null!, DecoBackground2 = null!, CountdownDayImageFont = null!,
        SchoolText = null!;
    [Bind] public Widget[] DecoLines = [];
    [Bind] public SceneObject[] CharacterSpineGroupObjects = [];

    /// <summary>One for each day, as the characters are.</summary>
    public Color[] DecoLineColors = [];
    public string[] ResourceNames = [];

    private AttendanceBookReward countdownReward = null!;
    private string prefabName = "";
    private long attendingDay;

    public bool ReceivedByMail { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<AttendanceRewardResponseMessage>(message => ReceivedByMail = message.ReceivedByMail);
    }

    /// <summary>`name` is the board's, and that of its pictures' folder.</summary>
    public void SetAttendanceData(AttendanceBookReward reward, string name)
    {
        countdownReward = reward;
        prefabName = name;
        Complete = false;
        attendingDay = AttendanceRewardSet.DayOf(reward);
        SetUIComponents();
    }

    /// <summary>Days beyond the last picture look like the first one.</summary>
    private void SetUIComponents()
    {
        var day = attendingDay >= 1 && attendingDay <= ResourceNames.Length ? (int)attendingDay - 1 : 0;
        var (folder, name) = ($"uis/00_images/event/{prefabName}/", $"{prefabName}_{ResourceNames[day]}");
        SchoolBanner.SetTexture($"{folder}Img_{name}_Line", "");
        DecoBackground1.SetTexture($"{folder}img_{name}_Deco_1", "");
        DecoBackground2.SetTexture($"{folder}img_{name}_deco_2", "");
        CountdownDayImageFont.SetTexture($"{folder}Imgfont_{name}_{GameSetting.Language}", "");
        SchoolText.SetTexture($"{folder}Imgfont_{name}_School", "");
        foreach (var line in DecoLines)
            line.Color = DecoLineColors[day] with { A = line.Color.A };
        for (var i = 0; i < CharacterSpineGroupObjects.Length; i++)
            CharacterSpineGroupObjects[i].SetActive(i == day);
    }

    protected override IEnumerator CoPlay()
    {
        yield return CoAwaitTap();
        if (CloseSample())
            yield break;
        var task = NetworkTaskManager.Send(new AttendanceRewardNetworkTask
        {
            Req = new() { DayByBookUniqueId = new() { [countdownReward.UniqueId] = attendingDay } },
        });
        yield return task;
        if (task.IsAnswered)
        {
            if (ReceivedByMail && countdownReward.DailyRewards.TryGetValue(attendingDay, out var rewards))
                UIManager.Instance.OpenAsync<UIPopup_AttendanceReward>(popup => popup.SetRewards(rewards, false));
            yield return new WaitRealSeconds(RewardSeconds);
            while (UIManager.Instance.IsOpened<UIPopup_AttendanceReward>() || UIManager.Instance.IsOpened<UIRewardPopup>())
                yield return null;
        }
        else
        {
            // Not each time that she comes back to the lobby: the next login offers it again.
            ZorvAccount.Instance.Attendance.AttendanceBookRewards.Remove(countdownReward);
        }
        Complete = true;
    }

    /// <summary>The first day, whatever month it is.</summary>
    public override void Sample()
    {
        var book = DataManager.Need<AttendanceData>().All.First(static book => book.Type == AttendanceType.EventCountDown);
        SetAttendanceData(new()
        {
            UniqueId = book.UniqueId,
            Type = book.Type,
            BookSize = book.BookSize,
            CountRule = AttendanceCountRule.Accumulation,
            DailyRewards = book.DailyRewards,
        }, Name);
    }
}

/// <summary>Another design of the same board.</summary>
public sealed class UICountdown_2nd : UICountdown;
