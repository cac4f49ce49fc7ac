/*
 * Keeps the chat's lines from oldest to newest, lays them out as rows of differing height and
 * sends what the player types. New lines come through AddItemData and older ones through
 * InsertItemDatas. While hidden it only collects them, and OnEnable lays out the whole list at the
 * frame's end. ircMessages may therefore be ahead of TotalItemCount, and both adding methods
 * compare the two before they touch the rows.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The club's chat, and the line in which the player writes.</summary>
public sealed class UIClanScriptChatPopulator : TallRowPopulator<UIClanScriptChatUnit>
{
    private const float LeastRowHeight = 120;

    /// <summary>The ages of the lines are told in minutes.</summary>
    private const float AgeSeconds = 10;

    [Bind] public TextInput chatInput = null!;
    [Bind] public ZorvButton emojiPopupButton = null!, sendChatButton = null!;
    [Bind] public SceneObject emojiPopupDisableObject = null!;
    [Bind] public ClanChatEmojiPopup clanChatEmojiPopup = null!;

    private readonly List<IrcMessage> ircMessages = [];
    private float nextAge;

    public ClanChatHistory? History { get; set; }

    public IReadOnlyList<IrcMessage> Lines => ircMessages;

    protected override float CellHeight => LeastRowHeight;

    protected override void OnCreate()
    {
        base.OnCreate();
        scrollView.DisableDragIfFits = true;
        if (DataManager.Has<ConstData>())
            chatInput.Limit = ConstData.CommonData.ClanWordBalloonMaxCharacter;
        chatInput.OnSubmit.Add(OnSendChat);
        chatInput.OnChange.Add(OnChangeChatInput);
        sendChatButton.onClick.Add(OnSendChat);
        emojiPopupButton.onClick.Add(clanChatEmojiPopup.ClanChatEmojiPopupOpen);
        OnChangeChatInput();
    }

    // Lines.

    protected override void OnEnable() => StartRoutine(CoRefresh());

    /// <summary>The view's size is final at the frame's end.</summary>
    private IEnumerator CoRefresh()
    {
        yield return WaitEndOfFrame.Instance;
        scrollView.Panel.UpdateAnchors();
        InitTableView(ircMessages.Count);
    }

    public override void InitTableView(int itemCount) => LayOutAtEnd(itemCount);

    public override void SetItemData(UIClanScriptChatUnit item, int dataIndex)
    {
        base.SetItemData(item, dataIndex);
        item.SetChat(ircMessages[dataIndex]);
    }

    /// <summary>A reader of older lines isn't disturbed.</summary>
    public void AddItemData(IrcMessage message)
    {
        // The second test below finds a table that hasn't caught up with the list. With 5 rows
        // laid out and a sixth line added, 5 equals 6 - 1 and one row is added. With 0 rows laid
        // out the line only joins the list, and the pending CoRefresh lays out all of them.
        ircMessages.Add(message);
        // Hidden, it is laid out when it is shown.
        if (!SceneObject.ActiveInHierarchy || TotalItemCount != ircMessages.Count - 1)
            return;
        // Must be read before AddItem, because the new row itself moves the end.
        var isAtEnd = IsEndVisible;
        AddItem(1);
        if (isAtEnd && !scrollView.IsDragging)
            ShowEnd();
    }

    /// <summary>Older lines, the newest first.</summary>
    public void InsertItemDatas(List<IrcMessage> messages)
    {
        var isFirst = ircMessages.Count == 0;
        // The messages c, b, a, newest first, become a, b, c in front of the lines already held.
        ircMessages.InsertRange(0, messages.AsEnumerable().Reverse());
        if (!SceneObject.ActiveInHierarchy)
            return;
        // The first batch is laid out from its end. Later ones go above the present rows, provided
        // that the table held exactly the lines from before: with 10 older ones put before 20, 30
        // - 10 must equal TotalItemCount.
        if (isFirst)
            InitTableView(ircMessages.Count);
        else if (TotalItemCount == ircMessages.Count - messages.Count)
            AddBefore(messages.Count);
    }

    public override void OnDragFinished()
    {
        base.OnDragFinished();
        // Pulling the list to its start asks for lines older than those held; they come back
        // through the history's Old event.
        if (History != null && IsStartVisible)
            History.Ask(ircMessages.Count);
    }

    public void ChatClose()
    {
        // Rows, tracker, lines and count are emptied together. A count left over would no longer
        // match the list when the next line is added.
        ClearPool();
        dataTracker.Clear();
        ircMessages.Clear();
        TotalItemCount = 0;
        clanChatEmojiPopup.OnClickCancel();
    }

    protected override void Update()
    {
        if (Time.UnscaledNow < nextAge)
            return;
        nextAge = Time.UnscaledNow + AgeSeconds;
        // Only rows in use are renewed; the pool may also hold rows that are switched off.
        foreach (var row in itemPool)
            if (row.SceneObject.ActiveSelf)
                row.ShowAge();
    }

    // Writing.

    private void OnChangeChatInput()
    {
        // The sticker button and its disabled picture take turns: stickers can be opened only
        // while nothing is typed.
        var isEmpty = chatInput.Value.Length == 0;
        emojiPopupButton.SceneObject.SetActive(isEmpty);
        emojiPopupDisableObject.SetActive(!isEmpty);
    }

    /// <summary>What can't be sent stays where it was typed.</summary>
    public void OnSendChat()
    {
        var text = chatInput.Value.Replace("\n", "", StringComparison.Ordinal);
        if (chatInput.Value.Length == 0)
            return;
        if (GameSessionManager.Instance.SendChat(ProhibitedWordDownLoadService.Filter(text)))
            chatInput.Value = "";
        OnChangeChatInput();
    }

    /// <summary>False when they aren't open.</summary>
    public bool CloseStickers()
    {
        // Read before the popup is cancelled, since afterwards it would no longer tell whether it
        // had been open.
        var isOpen = clanChatEmojiPopup.ActiveAndEnabled;
        clanChatEmojiPopup.OnClickCancel();
        return isOpen;
    }
}
