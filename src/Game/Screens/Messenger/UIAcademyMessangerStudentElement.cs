/*
 * Shows a student's messages of one group, either at once or typed one after another. SetUI clears
 * the reused row and decides: an unread group with a delay on its first message goes to PlayInput,
 * and others are laid out directly. Both ways go through SetUnit, which takes the next free bubble
 * and adds to Height, and both end by offering the last message's meeting. PlayInput also offers
 * the answers itself, since the answer element holds back until the typing is over. The bubble
 * classes below size the text and load the pictures.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What a student wrote in one group. What the player hasn't read yet she types while the player looks on.</summary>
public sealed class UIAcademyMessangerStudentElement : Behaviour
{
    private const int BetweenMessages = 15, Spacing = 20;

    [Bind] public UIAcademyMessangerMessageElement[] studentMessages = [];
    [Bind] public UIAcademyMessangerImageElement[] studentImages = [];
    [Bind] public SceneObject studentInputGo = null!;
    [Bind] public ClipPlayer studentInputAni = null!;
    [Bind] public Widget studentInputBg = null!;
    [Bind] public UICharacterThumbnail thumbnail = null!;
    [Bind] public Label characterName = null!;

    private UIAcademyMessangerMessageUnit messageUnit = null!;
    /// <summary>
    /// How many text and picture bubbles are in use, counted apart; each is also the index of the
    /// next free one.
    /// </summary>
    private int textIndex, imageIndex;
    private Routine? playing;

    /// <summary>Of the bubbles.</summary>
    public int Height { get; private set; }

    /// <summary>
    /// Null until the group has its first bubble, which is also how the code knows whether a gap is
    /// due.
    /// </summary>
    public Widget? LastMessageBg { get; private set; }

    protected override void OnCreate() => messageUnit = GetComponentInParent<UIAcademyMessangerMessageUnit>()!;

    public void SetUI(ChirrupHistory history)
    {
        // The routine of the row's former group would otherwise go on adding its bubbles to the
        // new one.
        StopRoutine(playing);
        playing = null;
        Clear();
        var messages = DataManager.Need<AcademyData>().FindMessageGroups(history.MessageGroupId);
        // The first message speaks for the group; a missing or empty group hides the part, as does
        // one of the player's answers.
        var isHers = messages is [{ MessageCondition: not AcademyMessageConditions.Answer }, ..];
        SceneObject.SetActive(isHers);
        if (!isHers)
            return;
        thumbnail.SetData(messages![0].CharacterId);
        characterName.Text = DataManager.Need<CharacterData>().GetCharacterPersonalNameString(messages[0].CharacterId);
        // The counterpart of the delay test in the answer element's SetUI. They must change
        // together, or answers would come while she types, or twice.
        if (!history.IsRead && messages[0].FeedbackTimeMilliesec >= 1)
        {
            playing = StartRoutine(PlayInput(history, messages));
            return;
        }
        foreach (var message in messages)
            SetUnit(message);
        OfferSchedule(messages[^1]);
        // What is shown at once counts as seen. It is only cached here, and the list sends it when
        // the conversation is left.
        if (!history.IsRead)
            messageUnit.CacheMessageGroups(0, false);
    }

    private void Clear()
    {
        Height = 0;
        textIndex = 0;
        imageIndex = 0;
        LastMessageBg = null;
        studentInputGo.SetActive(false);
        foreach (var bubble in studentMessages)
            bubble.SceneObject.SetActive(false);
        foreach (var bubble in studentImages)
            bubble.SceneObject.SetActive(false);
    }

    private bool OfferSchedule(AcademyMessageData message)
    {
        if (!messageUnit.favorRoot.TrySetFavorSchedule(message.FavorScheduleId))
            return false;
        // Uses Height, so it must follow the last SetUnit: 200 of bubbles give -(200 + 50 + 20) =
        // -270.
        messageUnit.favorRoot.SetPos(-(Height + UIAcademyMessangerMessageUnit.NameHeight + Spacing));
        return true;
    }

    private void SetUnit(AcademyMessageData message)
    {
        // A gap goes between bubbles but not above the first: heights of 80 and 90 add up to 80 +
        // 15 + 90 = 185.
        if (LastMessageBg != null)
            Height += BetweenMessages;
        // The content builder refuses groups with more messages than there are bubbles.
        if (message.MessageType == AcademyMessageTypes.Image && imageIndex < studentImages.Length)
        {
            var bubble = studentImages[imageIndex++];
            bubble.SetPosition(-Height);
            bubble.SetImage(message.ImagePath ?? "");
            Add(bubble.bg);
        }
        else if (message.MessageType == AcademyMessageTypes.Text && textIndex < studentMessages.Length)
        {
            var bubble = studentMessages[textIndex++];
            bubble.SceneObject.SetActive(true);
            bubble.SetPosition(-Height);
            // The index has already moved on, so it is 1 for the first text, which gets the wider
            // bubble.
            bubble.SetText(message, textIndex > 1);
            Add(bubble.bg);
        }
    }

    private void Add(Widget bg)
    {
        // The cast drops fractions, so the sum stays a whole number.
        Height += (int)bg.Height;
        LastMessageBg = bg;
    }

    private IEnumerator PlayInput(ChirrupHistory history, List<AcademyMessageData> messages)
    {
        foreach (var message in messages)
        {
            studentInputGo.SetActive(true);
            // The typing sign stands where the next bubble will come: after one bubble of 80 that
            // is -80 - 50 - 15 = -145.
            studentInputGo.Transform.LocalPosition = studentInputGo.Transform.LocalPosition with
            {
                Y = -Height - UIAcademyMessangerMessageUnit.NameHeight - (LastMessageBg != null ? BetweenMessages : 0),
            };
            studentInputAni.Play();
            SoundManager.Instance.PlayUISound("MESSAGE_TYPING");
            messageUnit.SetHeight();
            messageUnit.ShowBottomOf(studentInputBg);
            // Each message has its own delay, turned from milliseconds into seconds: 1500 waits
            // 1.5.
            yield return new WaitSeconds(message.FeedbackTimeMilliesec / 1000f);

            studentInputGo.SetActive(false);
            SetUnit(message);
            // The row must have grown before the list can scroll to the new bubble's lower edge.
            messageUnit.SetHeight();
            messageUnit.OnFeedbackMessageUpdated(message);
            messageUnit.ShowBottomOf(LastMessageBg);
            SoundManager.Instance.PlayUISound("MESSAGE_ARRIVED");
            // Asked after each message, not once at the end, so a player who leaves midway has
            // already had the group cached.
            if (!history.IsRead)
                messageUnit.CacheMessageGroups(0, false);
            // Also follows the last message, so answers and meeting appear a second after it.
            yield return new WaitSeconds(1);
        }
        playing = null;
        var last = messages[^1];
        // Answers go before the meeting, because offering them hides the meeting button.
        if (messageUnit.answerRoot.TryOffer(last))
            messageUnit.ShowBottomOf(messageUnit.answerRoot.Bg);
        if (OfferSchedule(last))
            messageUnit.ShowBottomOf(messageUnit.favorRoot.Bg);
        // Both offers only switch parts on, so the row has to be measured once more.
        messageUnit.SetHeight();
        ZorvAccount.Instance.ChirrupInfo.OnFeedbackFinish(messageUnit.CharacterServerId);
    }
}

/// <summary>A bubble with text, as wide as its text needs.</summary>
public sealed class UIAcademyMessangerMessageElement : Behaviour
{
    /// <summary>
    /// What the bubble adds to its text: 30 in height, and in width 48, or 60 for a group's first
    /// bubble.
    /// </summary>
    private const int AboveAndBelow = 30, Beside = 48, BesideFirst = 60;

    [Bind] public Label label = null!;
    [Bind] public Sprite bg = null!;

    /// <summary>Beyond it the text breaks.</summary>
    public float mostWidth = 860;

    public void SetText(AcademyMessageData message, bool defaultWidth) =>
        SetText(LocalizeInBuildData.GetMessageText(GameSetting.Language, message), defaultWidth);

    /// <summary>The first bubble of a group points at its student, which takes a little more.</summary>
    public void SetText(string text, bool defaultWidth)
    {
        // The label must be wide again before it gets its text, since its last use shrank it and
        // the text would break too early. The printed size then sets label and bubble: 300 by 40
        // makes a bubble of 348 by 70, or 360 by 70 for the first.
        label.SetSize(new(mostWidth, 10));
        label.Text = LocalizeService.Replace(text) ?? "";
        var printed = label.PrintedSize;
        label.SetSize(printed);
        bg.SetSize(new(printed.X + (defaultWidth ? Beside : BesideFirst), printed.Y + AboveAndBelow));
    }

    public void SetPosition(float y) => Transform.LocalPosition = Transform.LocalPosition with { Y = y };
}

/// <summary>A picture that a student has sent.</summary>
public sealed class UIAcademyMessangerImageElement : Behaviour
{
    [Bind] public Picture texture = null!;
    [Bind] public Widget bg = null!;

    /// <summary>
    /// The path asked for last, against which a picture that arrives is checked.
    /// </summary>
    private string wanted = "";

    /// <summary>A row may be used for another picture before this one has come.</summary>
    public void SetImage(string path)
    {
        SceneObject.SetActive(true);
        // The same picture is already there, so emptying and loading it again would only make it
        // flicker.
        if (wanted == path && texture.Texture != null)
            return;
        wanted = path;
        texture.Texture = null;
        MediaService.LoadAsyncScenarioBG(path, picture =>
        {
            // Loads may end in another order than they began; a picture for an earlier path is
            // dropped.
            if (this != null && wanted == path)
                texture.Texture = picture;
        });
    }

    public void SetPosition(float y) => Transform.LocalPosition = Transform.LocalPosition with { Y = y };
}
