/*
 * Lets the player pick a sticker for the club's chat and send it. Opening binds each element to an
 * id, and a touch comes back through OnEmojiSelect, which marks the sticker or sends the one
 * already marked. Sending and cancelling both end in OnClickCancel, which clears selectEmojiId for
 * the next opening.
 */
namespace Zorv.Screens;

/// <summary>The stickers. A second touch on one sends it.</summary>
public sealed class ClanChatEmojiPopup : Behaviour
{
    [Bind] public ClanEmojiElement[] clanEmojiElements = [];
    [Bind] public ZorvButton sendChatEmojiButton = null!, cancelButton = null!;

    private long selectEmojiId;

    protected override void OnCreate()
    {
        sendChatEmojiButton.onClick.Add(OnClickSendChatEmoji);
        cancelButton.onClick.Add(OnClickCancel);
    }

    public void ClanChatEmojiPopupOpen()
    {
        SceneObject.SetActive(true);
        var count = DataManager.Need<ClanChattingEmojiData>().ChattingEmojiTableTotalCount;
        for (var i = 0; i < clanEmojiElements.Length; i++)
        {
            clanEmojiElements[i].SceneObject.SetActive(i < count);
            // Ids start at 1, so the element at index 0 shows sticker 1, and 0 is left to mean
            // that nothing is selected.
            if (i < count)
                clanEmojiElements[i].SetEmojiData(i + 1, OnEmojiSelect);
        }
    }

    private void OnEmojiSelect(long id)
    {
        if (id == selectEmojiId)
        {
            OnClickSendChatEmoji();
            return;
        }
        Select(id);
    }

    private void Select(long id)
    {
        selectEmojiId = id;
        // Elements that were never filled have emojiId 0, so without the test for 0 they would be
        // marked whenever the selection is cleared.
        foreach (var sticker in clanEmojiElements)
            sticker.SetSelectEmoji(id != 0 && sticker.emojiId == id);
    }

    /// <summary>The popup stays open while there is no connection.</summary>
    private void OnClickSendChatEmoji()
    {
        if (selectEmojiId > 0 && GameSessionManager.Instance.SendSticker(selectEmojiId))
            OnClickCancel();
    }

    public void OnClickCancel()
    {
        Select(0);
        SceneObject.SetActive(false);
    }
}

public sealed class ClanEmojiElement : Behaviour
{
    [Bind] public Picture emojiTexture = null!;
    [Bind] public ZorvButton emojiObjectButton = null!;
    [Bind] public SceneObject selectedEmojiObject = null!;

    public long emojiId { get; private set; }

    public void SetEmojiData(long id, Action<long> callEmojiSelect)
    {
        emojiId = id;
        UIService.SetUITexture(emojiTexture, DataManager.Need<ClanChattingEmojiData>().GetEmojiPath(id), "");
        // This runs at each opening, so the handler is set, not added. Two handlers on one button
        // would select and send at a single touch.
        emojiObjectButton.onClick.Set(() => callEmojiSelect(id));
    }

    public void SetSelectEmoji(bool on) => selectedEmojiObject.SetActive(on);
}
