/*
 * Draws one chat line in a row that the populator uses again for other messages. SetChat switches
 * on the part that fits the message's type and its sender, lets that part fill itself and report
 * its height, and adds the space around it. GetHeight then gives the result to the table, so it is
 * right only after SetChat. The helper classes below each fill one kind of content, and ShowAge
 * can be called again later to renew the time alone.
 */
namespace Zorv.Screens;

/// <summary>One line of the chat: something said, a sticker or news of the club.</summary>
public sealed class UIClanScriptChatUnit : TallRow
{
    private const float NameHeight = 52, Spacing = 34;

    [Bind] public SceneObject chatObject = null!;
    [Bind] public Transform face = null!;
    [Bind] public Picture clanChatMemberCharacterCard = null!;
    [Bind] public Label clanChatMemberNickName = null!;
    [Bind] public ClanChatText myClanChatText = null!, otherClanChatText = null!;
    [Bind] public ClanChatEmoji myClanChatImage = null!, otherClanChatImage = null!;
    [Bind] public ClanChatNotice clanChatNotice = null!;

    /// <summary>
    /// Kept for ShowAge, which runs long after SetChat; null until the row has had its first
    /// message.
    /// </summary>
    private IrcMessage? shown;
    private float height;

    public override float GetHeight() => height;

    public void SetChat(IrcMessage message)
    {
        shown = message;
        var type = message.MessageType;
        chatObject.SetActive(type is IrcMessageType.Chat or IrcMessageType.Sticker);
        clanChatNotice.SceneObject.SetActive(type == IrcMessageType.Notice);
        var isOwn = message.User.AccountId == ZorvAccount.Instance.AccountInfo.AccountServerId;
        // At most one of these four is visible. As the row is used again, each is set every time,
        // so nothing of the earlier message stays.
        myClanChatText.SceneObject.SetActive(isOwn && type == IrcMessageType.Chat);
        otherClanChatText.SceneObject.SetActive(!isOwn && type == IrcMessageType.Chat);
        myClanChatImage.SceneObject.SetActive(isOwn && type == IrcMessageType.Sticker);
        otherClanChatImage.SceneObject.SetActive(!isOwn && type == IrcMessageType.Sticker);
        // A type that isn't handled below keeps the height 0 and shows no sender. A sticker takes
        // 52 + (250 + 44) + 34 = 380, and a notice, having no name above it, 110 + 34 = 144.
        height = 0;
        if (type == IrcMessageType.Notice)
            height = clanChatNotice.SetNoticeInfo(message) + Spacing;
        else if (type == IrcMessageType.Sticker)
            height = NameHeight + (isOwn ? myClanChatImage : otherClanChatImage).SetEmojiInfo(message) + Spacing;
        else if (type == IrcMessageType.Chat)
            height = NameHeight + (isOwn ? myClanChatText : otherClanChatText).SetChatInfo(message) + Spacing;
        if (chatObject.ActiveSelf)
            ShowSender(message.User, isOwn);
        // Comes last, because ShowAge writes only to labels that are active, and the lines above
        // decide which they are.
        ShowAge();
    }

    /// <summary>The player's own lines stand at the right.</summary>
    private void ShowSender(IrcUser who, bool isOwn)
    {
        ClanPopups.ShowPortrait(clanChatMemberCharacterCard, who.CharacterId);
        ClanPopups.ShowWritten(clanChatMemberNickName, who.AccountNickname);
        clanChatMemberNickName.Align = isOwn ? TextAlign.Right : TextAlign.Left;
        // The side is set from the distance and not by turning the present sign: an X of -400
        // becomes 400 for an own line and stays -400 for another's. A plain negation would go
        // wrong when the row is used again.
        face.LocalPosition = face.LocalPosition with { X = MathF.Abs(face.LocalPosition.X) * (isOwn ? 1 : -1) };
    }

    public void ShowAge()
    {
        if (shown == null)
            return;
        // One text serves all five labels, and only those visible receive it.
        var age = ClanInfoObject.GetChatInputDate(shown.ClientSendTime);
        foreach (var label in new[] { myClanChatText.chatDate, otherClanChatText.chatDate, myClanChatImage.emojiDate,
            otherClanChatImage.emojiDate, clanChatNotice.noticeDate })
            if (label.SceneObject.ActiveInHierarchy)
                label.Text = age;
    }
}

/// <summary>A bubble as large as its text. The time stands below it.</summary>
public sealed class ClanChatText : Behaviour
{
    private const float MostWidth = 1100, AboveAndBelow = 34, Beside = 60, DateHeight = 44;

    [Bind] public Label chatScript = null!, chatDate = null!;
    [Bind] public Sprite bubble = null!;

    /// <summary>Gives its height.</summary>
    public float SetChatInfo(IrcMessage message)
    {
        // The label is widened first so that the text wraps at 1100; otherwise the narrow size
        // left from an earlier, shorter message would wrap it.
        chatScript.SetSize(new(MostWidth, 10));
        ClanPopups.ShowWritten(chatScript, message.Text.Replace("\n", "", StringComparison.Ordinal));
        var printed = chatScript.PrintedSize;
        // Then it shrinks to what was printed. A text of 300 by 40 gets a bubble of 360 by 74, its
        // date stands at Y = -74, and the method gives 74 + 44 = 118.
        chatScript.SetSize(printed);
        bubble.SetSize(new(printed.X + Beside, printed.Y + AboveAndBelow));
        chatDate.Transform.LocalPosition = chatDate.Transform.LocalPosition with { Y = -bubble.Height };
        return bubble.Height + DateHeight;
    }
}

/// <summary>
/// A sticker with its time below. The height is 250 + 44 = 294 whatever the picture's own size, so
/// the row can be laid out without measuring it.
/// </summary>
public sealed class ClanChatEmoji : Behaviour
{
    private const float Height = 250, DateHeight = 44;

    [Bind] public Picture emoji = null!;
    [Bind] public Label emojiDate = null!;

    /// <summary>Gives its height.</summary>
    public float SetEmojiInfo(IrcMessage message)
    {
        UIService.SetUITexture(emoji, DataManager.Need<ClanChattingEmojiData>().GetEmojiPath(message.StickerId), "");
        return Height + DateHeight;
    }
}

/// <summary>Somebody has joined, or was given a rank.</summary>
public sealed class ClanChatNotice : Behaviour
{
    private const float Height = 110;

    [Bind] public Label noticeScript = null!, noticeDate = null!;

    /// <summary>For a new member, and for a new rank.</summary>
    [Bind] public SceneObject[] tags = [];

    /// <summary>Gives its height.</summary>
    public float SetNoticeInfo(IrcMessage message)
    {
        var (type, nick, grade) = IrcJsonMessage.ParseNotice(message.Text);
        // The order of the tags is fixed: index 0 for joining, index 1 for a rank. Another type
        // hides both and leaves the text empty, but still takes the full height.
        tags[0].SetActive(type == IrcNoticeType.Join);
        tags[1].SetActive(type == IrcNoticeType.Confer);
        // The nickname becomes part of the text, so markup is off for the whole line.
        noticeScript.HasMarkup = false;
        noticeScript.Text = type switch
        {
            IrcNoticeType.Join => ScreenLooks.Localize("UI_Clan_Common_ClanChatting_Notice_Join", nick),
            IrcNoticeType.Confer => ScreenLooks.Localize("UI_Clan_Common_ClanChatting_Notice_Appoint", nick, Position(grade)),
            _ => "",
        };
        return Height;
    }

    /// <summary>
    /// Only the two ranks that are conferred have a name here; for other grades the notice is
    /// written with an empty position.
    /// </summary>
    private static string Position(ClanSocialGrade grade) => grade switch
    {
        ClanSocialGrade.Manager => ScreenLooks.Localize("UI_ClanLobby_Popup_MemberInfo_Position_Manager"),
        ClanSocialGrade.President => ScreenLooks.Localize("UI_ClanLobby_Popup_MemberInfo_Position_ClanLeader"),
        _ => "",
    };
}
