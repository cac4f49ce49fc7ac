/*
 * Lets the player act below a conversation row's messages, by choosing a reply or by going to a
 * meeting the student asks for. The row's SetData sets the answers for a group that is shown at
 * once, while a group still being typed gets them from PlayInput through TryOffer. A chosen reply
 * is handed to ChirrupInfo, and the meeting button opens its info panel in the messenger above.
 * Both elements find their row in OnCreate, place themselves by its bubbles, and call its
 * SetHeight when they hide or show themselves after that.
 */
namespace Zorv.Screens;

/// <summary>What the player may answer, below the last message.</summary>
public sealed class UIAcademyMessangerAnswerElement : Behaviour
{
    /// <summary>
    /// The two heights are for the backgrounds; the chosen one also enters the row's height through
    /// Bg.
    /// </summary>
    private const int Spacing = 40, OneButtonHeight = 284, TwoButtonHeight = 456;

    [Bind] public Transform selectionRoot = null!;
    [Bind] public ZorvButton[] buttons = [];
    [Bind] public Widget[] selectionBgs = [];

    /// <summary>
    /// Runs parallel to `buttons`: entry i is the reply on button i, and there are never more
    /// entries than buttons.
    /// </summary>
    private readonly List<AcademyMessageData> selectionMessages = [];
    private UIAcademyMessangerMessageUnit messageUnit = null!;

    /// <summary>Null while nothing is offered.</summary>
    public Widget? Bg { get; private set; }

    protected override void OnCreate()
    {
        messageUnit = GetComponentInParent<UIAcademyMessangerMessageUnit>()!;
        for (var i = 0; i < buttons.Length; i++)
        {
            // A lambda captures the loop variable itself, which equals buttons.Length by the time
            // of a click, so each listener needs its own copy.
            var at = i;
            // The reply is looked up at the click, so a listener added once serves whatever
            // answers the row offers later.
            buttons[i].onClick.Add(() => OnSelectMessage(selectionMessages[at]));
        }
    }

    /// <summary>What she still types offers its answers when she has finished.</summary>
    public void SetUI(ChirrupHistory history)
    {
        // The row is reused, so the last group's answers go first; if a test below fails, this
        // empty state is what remains.
        SceneObject.SetActive(false);
        Bg = null;
        selectionMessages.Clear();
        // Answers need a known group that is the conversation's last and isn't about to be typed.
        // An unread group whose first message has a delay of 1500 fails the last test, and
        // PlayInput offers its answers when it ends.
        if (DataManager.Need<AcademyData>().FindMessageGroups(history.MessageGroupId) is { Count: > 0 } messages
            && ZorvAccount.Instance.ChirrupInfo.IsLastMessage(history.ServerId, history.MessageGroupId)
            && (history.IsRead || messages[0].FeedbackTimeMilliesec <= 0))
            TryOffer(ChosenOf(history, messages));
    }

    /// <summary>Each reply leads on to a group of its own.</summary>
    private static AcademyMessageData ChosenOf(ChirrupHistory history, List<AcademyMessageData> messages) =>
        messages.Find(message => message.MessageId == history.ChosenMessageId) ?? messages[^1];

    /// <summary>False when the message asks for no answer.</summary>
    public bool TryOffer(AcademyMessageData after)
    {
        // A missing or empty group fails the pattern as well, and the first message alone decides
        // whether the group is one of answers.
        if (DataManager.Need<AcademyData>().FindMessageGroups(after.NextGroupId)
            is not [{ MessageCondition: AcademyMessageConditions.Answer }, ..] replies)
            return false;
        SetSelections(replies, after.MessageCondition);
        return true;
    }

    private void SetSelections(List<AcademyMessageData> messages, AcademyMessageConditions prevCondition)
    {
        SceneObject.SetActive(true);
        // Needs the bubbles' final heights, so the student's part and the player's bubble must be
        // set before. After a reply the buttons go below the player's bubble, otherwise below the
        // name and her bubbles: with 200 of bubbles, 50 + 200 gives Y = -290.
        var above = prevCondition == AcademyMessageConditions.Answer ? (int)messageUnit.userMessage.bg.Height
            : UIAcademyMessangerMessageUnit.NameHeight + messageUnit.studentRoot.Height;
        selectionRoot.LocalPosition = selectionRoot.LocalPosition with { Y = -(Spacing + above) };
        selectionMessages.Clear();
        // Replies beyond the number of buttons are dropped, which keeps the index in the click
        // listeners valid.
        selectionMessages.AddRange(messages.Take(buttons.Length));
        for (var i = 0; i < buttons.Length; i++)
        {
            buttons[i].SceneObject.SetActive(i < selectionMessages.Count);
            if (i < selectionMessages.Count)
                buttons[i].SetButtonLabel(LocalizeService.Replace(LocalizeInBuildData.GetMessageText(GameSetting.Language,
                    selectionMessages[i])) ?? "");
        }
        foreach (var bg in selectionBgs)
            bg.Height = selectionMessages.Count == 1 ? OneButtonHeight : TwoButtonHeight;
        // The backgrounds share one height, so the first can stand for them when the row measures
        // and scrolls.
        Bg = selectionBgs[0];
        // Order matters here: SetData comes to this after the meeting button was set, so the
        // answers replace it, while PlayInput offers the meeting after the answers and can show it
        // again.
        messageUnit.favorRoot.SceneObject.SetActive(false);
    }

    public void OnSelectMessage(AcademyMessageData message)
    {
        // Hidden before the request goes out, so the same answers can't be clicked again while it
        // runs.
        Show(false);
        ZorvAccount.Instance.ChirrupInfo.CacheMessageGroups(messageUnit.CharacterServerId, message.MessageGroupId, message.MessageId, true,
            () =>
            {
                // The row may show something else by now.
                if (this != null && selectionMessages.Contains(message))
                    Show(true);
            });
    }

    private void Show(bool isShown)
    {
        // The flag has to change first, since SetHeight counts the answers only while they are
        // active. Bg stays set, so showing them again gives back the same height.
        SceneObject.SetActive(isShown);
        messageUnit.SetHeight();
    }
}

/// <summary>Leads to a meeting that a student has asked for.</summary>
public sealed class UIAcademyMessangerFavorScheduleElement : Behaviour
{
    [Bind] public ZorvButton favorScheduleButton = null!;

    private UIAcademyMessangerMessageUnit messageUnit = null!;

    /// <summary>
    /// Keeps its last value when no meeting is offered, so it means something only while the
    /// element is active.
    /// </summary>
    public long FavorScheduleId { get; private set; }

    public Widget Bg => favorScheduleButton.GetComponent<Widget>()!;

    protected override void OnCreate()
    {
        messageUnit = GetComponentInParent<UIAcademyMessangerMessageUnit>()!;
        favorScheduleButton.onClick.Add(OnClickSchedule);
    }

    /// <summary>False when there is no such meeting, or it has taken place.</summary>
    public bool TrySetFavorSchedule(long favorScheduleId)
    {
        // On true the caller still has to call SetPos and have the row measure itself, as neither
        // happens here.
        var schedule = DataManager.Need<AcademyData>().FindFavorScheduleData(favorScheduleId);
        var isOffered = schedule != null
            && !ZorvAccount.Instance.ChirrupInfo.HaveAttendedFavorSchedule(schedule.ScheduleGroupId, favorScheduleId);
        SceneObject.SetActive(isOffered);
        if (!isOffered)
            return false;
        FavorScheduleId = favorScheduleId;
        favorScheduleButton.SetButtonLabel(ScreenLooks.Localize("Messanger_FavorEvent_Button",
            DataManager.Need<CharacterData>().GetCharacterPersonalNameString(schedule!.CharacterId)));
        return true;
    }

    /// <summary>
    /// `y` counts from the top of the row's parts and falls downwards: -290 becomes -390 in a row
    /// that carries the unread mark.
    /// </summary>
    public void SetPos(float y) => Transform.LocalPosition = Transform.LocalPosition with { Y = y + messageUnit.TopOfParts };

    public void OnClickSchedule()
    {
        GetComponentInParent<UIAcademyMessanger>()!.ShowFavorScheduleInfo(FavorScheduleId);
        // Passes 0 as choice, as for messages read without a reply, but asks for a sync at once.
        messageUnit.CacheMessageGroups(0, true);
    }

    public void HideFavorScheduleButton(long scheduleId)
    {
        // The list calls this on its pooled rows, so a row with another meeting, or with a hidden
        // button and an old id, must stay as it is.
        if (!SceneObject.ActiveSelf || FavorScheduleId != scheduleId)
            return;
        SceneObject.SetActive(false);
        messageUnit.SetHeight();
    }
}
