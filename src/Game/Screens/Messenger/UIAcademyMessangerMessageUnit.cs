/*
 * Puts together one row of a conversation from her bubbles, the player's reply, the answers on
 * offer and a meeting button. The list calls SetData, which places the parts, fills them from top
 * to bottom and then measures the row. Parts that change later, by typing or by a click, call
 * SetHeight again, and the row tells the list if its height is different. The row also holds the
 * ids of its student and group, with which the parts report what was read.
 */
namespace Zorv.Screens;

/// <summary>One group of messages: what she wrote, what the player answered, and what can be done now.</summary>
public sealed class UIAcademyMessangerMessageUnit : TallRow
{
    public const int NameHeight = 50;
    private const int ReadMarkHeight = 100, Spacing = 40;

    [Bind] public UIAcademyMessangerStudentElement studentRoot = null!;
    [Bind] public UIAcademyMessangerMessageElement userMessage = null!;
    [Bind] public UIAcademyMessangerAnswerElement answerRoot = null!;
    [Bind] public UIAcademyMessangerFavorScheduleElement favorRoot = null!;

    /// <summary>Says that the unread messages begin here.</summary>
    [Bind] public SceneObject readMark = null!;

    private long groupId;
    private long chosenMessageId;
    private UIAcademyMessangerMessageList? messageList;

    public long CharacterServerId { get; private set; }

    public int Height { get; private set; }

    public bool IsReadMarkOn { get; private set; }

    /// <summary>
    /// Negative, as Y falls downwards: the unread mark pushes the parts down by 100.
    /// </summary>
    public float TopOfParts => IsReadMarkOn ? -ReadMarkHeight : 0;

    /// <summary>
    /// Looked up at the first use and then kept, so later calls don't search the parents again.
    /// </summary>
    private UIAcademyMessangerMessageList MessageList =>
        messageList != null ? messageList : messageList = GetComponentInParent<UIAcademyMessangerMessageList>()!;

    private static ChirrupInfoComponent Messages => ZorvAccount.Instance.ChirrupInfo;

    public override float GetHeight() => Height;

    public void SetData(ChirrupHistory? history, bool showUnreadMark)
    {
        // Without a history the row is hidden and the rest, Height included, stays as it was.
        SceneObject.SetActive(history != null);
        if (history == null)
            return;
        CharacterServerId = history.ServerId;
        groupId = history.MessageGroupId;
        chosenMessageId = history.ChosenMessageId;
        IsReadMarkOn = showUnreadMark;
        readMark.SetActive(showUnreadMark);
        foreach (var part in new Component[] { studentRoot, userMessage, answerRoot })
            part.Transform.LocalPosition = part.Transform.LocalPosition with { Y = TopOfParts };
        // A reused row may still show a button. The parts below don't touch it in every case, for
        // instance while she has yet to type.
        favorRoot.SceneObject.SetActive(false);
        studentRoot.SetUI(history);
        SetUserMessage();
        // Comes after both kinds of bubbles, because the answers are placed by their heights.
        answerRoot.SetUI(history);
        SetHeight();
    }

    private void SetUserMessage()
    {
        // An id that belongs to no message, as when no reply was chosen, gives null and hides the
        // bubble.
        var chosen = DataManager.Need<AcademyData>().AcademyMessangerData.GetValueOrDefault(chosenMessageId);
        userMessage.SceneObject.SetActive(chosen != null);
        if (chosen == null)
            return;
        userMessage.SetText(chosen, true);
        // A reply can bring a meeting too; its button then goes below the player's bubble.
        if (favorRoot.TrySetFavorSchedule(chosen.FavorScheduleId))
            favorRoot.SetPos(-(Spacing + userMessage.bg.Height));
    }

    public void SetHeight()
    {
        var before = Height;
        // Hidden parts count for nothing. With 200 of bubbles and one answer button the sum is 40
        // + 250 + 284 = 574.
        Height = Spacing
            + (studentRoot.SceneObject.ActiveSelf ? studentRoot.Height + NameHeight : 0)
            + (userMessage.SceneObject.ActiveSelf ? (int)userMessage.bg.Height : 0)
            + (answerRoot.SceneObject.ActiveSelf && answerRoot.Bg != null ? (int)answerRoot.Bg.Height : 0)
            + (favorRoot.SceneObject.ActiveSelf ? (int)favorRoot.Bg.Height + Spacing : 0)
            + (IsReadMarkOn ? ReadMarkHeight : 0);
        // The list is troubled only by a real change, and only for a row that has a place in the
        // data.
        if (Height != before && ItemDataIndex >= 0)
            MessageList.PlaceBelow(this);
    }

    /// <summary>While a finger moves the list, it stays with the finger.</summary>
    public void ShowBottomOf(Widget? widget)
    {
        if (widget != null && ScrollView is { IsDragging: false })
            MessageList.ShowBottomOf(widget);
    }

    /// <summary>
    /// The choice is 0 where the player has read but not replied; `sync` is passed on as it is.
    /// </summary>
    public void CacheMessageGroups(long choiceMessageId, bool sync) =>
        Messages.CacheMessageGroups(CharacterServerId, groupId, choiceMessageId, sync);

    public void HideFavorScheduleButton(long favorScheduleId)
    {
        // A hidden row may still hold the meeting of its last use, so it is left out.
        if (SceneObject.ActiveSelf)
            favorRoot.HideFavorScheduleButton(favorScheduleId);
    }

    public void OnFeedbackMessageUpdated(AcademyMessageData message) => MessageList.OnFeedbackMessageUpdated(message);
}
