/*
 * Shows one meeting in a panel and starts it. Show looks up the schedule and fills in the student,
 * the episode and the rewards, then plays the first clip, which closing plays backwards. The start
 * button passes through an inventory check and a mailbox check before Enter hands the ids that
 * Show stored to ChirrupInfo.
 */
namespace Zorv.Screens;

/// <summary>A meeting that a student asks for: its story, and what it gives.</summary>
public sealed class UIAcademyMessangerFavorScheduleInfo : Behaviour
{
    [Bind] public ClipPlayer anim = null!;
    [Bind] public UICharacterThumbnail thumbnail = null!;
    [Bind] public Label favorRank = null!;
    [Bind] public Label characterName = null!;
    [Bind] public Label episodeNumber = null!;
    [Bind] public Label episodeName = null!;
    [Bind] public ZorvButton scheduleButton = null!;
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public Grid grid = null!;
    [Bind] public UISmallParcelCard[] smallParcels = [];

    private long favorScheduleId, scenarioGroupId;

    public (long ScheduleId, long ScenarioGroupId) ScheduleInfo => (favorScheduleId, scenarioGroupId);

    protected override void OnCreate()
    {
        scheduleButton.onClick.Add(OnClickStart);
        closeButton.onClick.Add(OnClickClose);
    }

    public void Show(long id)
    {
        // Enter later reads this id and the scenario group from the fields, so Show must have
        // found a schedule before the start button is used.
        favorScheduleId = id;
        var schedule = DataManager.Need<AcademyData>().FindFavorScheduleData(id);
        SceneObject.SetActive(schedule != null);
        if (schedule == null)
            return;
        // Enter hides this button, so each showing has to bring it back.
        scheduleButton.SceneObject.SetActive(true);
        scenarioGroupId = schedule.ScenarioSriptGroupId;
        thumbnail.SetData(schedule.CharacterId);
        // A student missing from the player's inventory is shown with rank 1.
        favorRank.Text = $"{ZorvAccount.Instance.CharacterInventory.All
            .FirstOrDefault(student => student.UniqueId == schedule.CharacterId)?.FavorRank ?? 1}";
        var characters = DataManager.Need<CharacterData>();
        characterName.Text = $"{characters.GetCharacterFamilyNameString(schedule.CharacterId)} {characters.GetCharacterPersonalNameString(schedule.CharacterId)}";
        // Two digits at least: 3 is written as 03.
        episodeNumber.Text = $"{ScreenLooks.Localize("FavorSchedule_Info_TitleNo_Brackets")} {schedule.OrderInGroup:D2}";
        episodeName.Text = DataManager.Need<LocalizeEtcData>().GetName(schedule.ScenarioTitleId);
        for (var i = 0; i < smallParcels.Length; i++)
        {
            // Cards without a reward are hidden, and rewards beyond the last card are not shown.
            // The grid is arranged after this loop, once it is settled which cards are active.
            smallParcels[i].SceneObject.SetActive(i < schedule.Rewards.Count);
            if (i < schedule.Rewards.Count)
                smallParcels[i].Init(schedule.Rewards[i], RewardTag.Default);
        }
        grid.Reposition();
        StartRoutine(Utility.Play(anim, anim.Clips[0].Name, false, null));
    }

    public void OnClickClose() =>
        StartRoutine(Utility.ReverseNonTimeScale(anim, anim.Clips[0], () => SceneObject.SetActive(false)));

    public void OnClickStart()
    {
        // The two checks are nested, so Enter is reached only by way of both; each also gets the
        // means to close the messenger.
        if (ZorvAccount.Instance.CheckInventoryToEnterAndShowMessage(CloseMessenger))
            ZorvAccount.Instance.MailBox.CheckMailCountComesToSoftcap(Enter, CloseMessenger);
    }

    private static void CloseMessenger() => UIManager.Instance.Close<UIAcademyMessanger>();

    private void Enter()
    {
        // Hidden first, so a second click can't attend the same meeting twice.
        scheduleButton.SceneObject.SetActive(false);
        ZorvAccount.Instance.ChirrupInfo.OnClickAttendSchedule(ScheduleInfo);
    }
}
