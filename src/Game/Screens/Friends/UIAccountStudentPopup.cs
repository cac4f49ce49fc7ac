/*
 * Shows the player's students in rows of cards and reports the one picked. Initialize must come
 * before opening, since OnOpened takes the current student as the one to compare with. A click on
 * a card arrives as a message and moves the selection through Select. OK closes the popup and
 * calls back only if the selection differs from that at opening.
 */
namespace Zorv.Screens;

/// <summary>Chooses the student that stands for the player.</summary>
public sealed class UIAccountStudentPopup : UIBase
{
    [Bind] public AccountStudentScrollController characterList = null!;
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public ZorvButton cancleButton = null!;

    /// <summary>The server id of a student, as the cards tell it.</summary>
    public long curSelected;
    public Action<long>? confirmCallback;

    private long beforeSelected;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnConfirmButtonClick);
        cancleButton.onClick.Add(OnBack);
        // The message's UniqueId is used as a server id: the rows compare it with ServerId.
        this.Hear<ClickCharacterCardMessage>(message => Select(message.UniqueId));
    }

    public void Initialize(long current, Action<long> callback) => (curSelected, confirmCallback) = (current, callback);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        beforeSelected = curSelected;
        characterList.Show(ZorvAccount.Instance.CharacterInventory.GetList(false, true));
        Select(curSelected);
    }

    private void Select(long serverId)
    {
        // The list has its own copy of the id, which the cards read when redrawn, so it must be
        // set before Refresh.
        characterList.Selected = curSelected = serverId;
        characterList.Refresh();
    }

    private void OnConfirmButtonClick()
    {
        UIManager.Instance.Close(this);
        if (curSelected != beforeSelected)
            confirmCallback?.Invoke(curSelected);
    }

    public override void Sample() => Initialize(SampleAccount.Fill().CharacterInventory.All.First().ServerId, static _ => { });
}

public sealed class AccountStudentScrollController : ScrollViewController<CharacterObject[]>
{
    public const int PerRow = 7;

    public long Selected { get; set; }

    public void Show(List<CharacterObject> students)
    {
        ClearItems();
        // Each item of the list is a whole row: 16 students make rows of 7, 7 and 2.
        AddItems(students.Chunk(PerRow));
        ResetScroll();
    }
}

public sealed class AccountStudentScrollElement : ScrollViewElement<CharacterObject[]>
{
    [Bind] public UICharacterCard[] cards = [];

    public override void SetData(CharacterObject[] row)
    {
        for (var i = 0; i < cards.Length; i++)
        {
            // Rows are reused, so cards beyond a short row are hidden and the others shown again.
            cards[i].SceneObject.SetActive(i < row.Length);
            if (i >= row.Length)
                continue;
            cards[i].SetData(row[i], false, RewardTag.Default);
            cards[i].Selected = row[i].ServerId == (controller as AccountStudentScrollController)?.Selected;
        }
    }
}
