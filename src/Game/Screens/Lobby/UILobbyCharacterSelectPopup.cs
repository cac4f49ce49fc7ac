/*
 * Lets the player build an ordered choice of students on a copy of the saved record, and hands
 * that copy to the lobby on confirmation. The popup cuts the owned students into rows, and each
 * row fills its slots. A touched slot sends a message with its student's id; the popup changes the
 * static SelectData and answers with a second message, at which the slots read their place from
 * SelectData again. SelectData must therefore be set before the list is filled.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A card was touched.</summary>
public sealed class ClickLobbyCharacterMessage(long characterId) : BaseMessage
{
    public long CharacterId { get; } = characterId;
}

/// <summary>The choice has changed, and with it every card's number.</summary>
public sealed class UILobbyCharacterSelectPopupSelectedMessage : BaseMessage;

/// <summary>One row of cards.</summary>
public sealed class LobbyCharacterSelectInfo
{
    public CharacterObject[] Characters { get; init; } = [];
}

public sealed class LobbyCharacterSelectScrollViewController : ScrollViewController<LobbyCharacterSelectInfo>;

/// <summary>The player picks the students that may stand in the lobby.</summary>
public sealed class UILobbyCharacterSelectPopup : UIBase
{
    private const int PerRow = 7;

    [Bind] public LobbyCharacterSelectScrollViewController ScrollViewController = null!;
    [Bind] public Label selectCountLabel = null!;
    [Bind] public ZorvButton CancelButton = null!;
    [Bind] public ZorvButton OkButton = null!;
    [Bind] public ZorvButton XButton = null!;
    [Bind(Optional = true)] public ZorvToggle? MemoryFilterToggle;
    [Bind(Optional = true)] public SceneObject? EmptySign;

    /// <summary>
    /// The choice at opening, compared on confirmation to find who has left.
    /// </summary>
    private List<long> selectStudentsBefore = [];

    /// <summary>The choice as it is being made. The saved one changes only when it is confirmed.</summary>
    public static LobbyCharacterSelectData? SelectData { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        OkButton.onClick.Add(OnClickOKButton);
        XButton.onClick.Set(() => UIManager.Instance.Close(this));
        CancelButton.onClick.Add(() => UIManager.Instance.Close(this));
        if (MemoryFilterToggle != null)
            MemoryFilterToggle.OnChanged += (_, on) => Fill(on);
        this.Hear<ClickLobbyCharacterMessage>(message => Choose(message.CharacterId));
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // A new copy at each opening drops whatever was left unconfirmed the last time.
        SelectData = (LobbyCharacterSelectData)UILobbyService.Record<LobbyCharacterSelectData>().Clone();
        // A list of its own is needed, because Choose changes CharacterIds in place.
        selectStudentsBefore = [.. SelectData.CharacterIds ?? []];
        // Without the toggle no OnChanged handler exists to call Fill, so it is called directly.
        if (MemoryFilterToggle != null)
            MemoryFilterToggle.Value = false;
        else
            Fill(false);
    }

    /// <summary>Chosen ones first, in their order.</summary>
    private void Fill(bool onlyWithMemories)
    {
        if (SelectData?.CharacterIds is not List<long> chosen)
            return;
        var account = ZorvAccount.Instance;
        // Chosen students sort by their index and the others share int.MaxValue. The sort is
        // stable, so those keep the inventory's order: with [30, 10] chosen, 30 comes first, then
        // 10, then the rest.
        var list = account.CharacterInventory.GetList(false, true)
            .Where(student => !onlyWithMemories || account.IsCharacterMemoryOpened(student))
            .OrderBy(student => chosen.IndexOf(student.UniqueId) is >= 0 and var place ? place : int.MaxValue);
        ScrollViewController.ClearItems();
        // Sixteen students make rows of 7, 7 and 2.
        ScrollViewController.AddItems(list.Chunk(PerRow).Select(static row => new LobbyCharacterSelectInfo { Characters = row }));
        ScrollViewController.ResetScroll();
        if (EmptySign != null)
            EmptySign.SetActive(ScrollViewController.Count == 0);
        ShowCount();
    }

    private void ShowCount()
    {
        var count = SelectData?.CurrSelectCharacterCount ?? 0;
        selectCountLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{count}/{LobbyCharacterSelectData.MaxSelectCount}");
        // An empty choice can't be confirmed.
        OkButton.isColliderEnabled = count > 0;
    }

    /// <summary>
    /// Touching a chosen student takes her out, touching another appends her while there is room.
    /// The lists belong to SelectData, so the slots see the change as soon as they hear the
    /// message.
    /// </summary>
    private void Choose(long id)
    {
        if (SelectData is not { CharacterIds: List<long> ids, IsMemorials: List<bool> memorials, CurrSpineIndexes: List<int> poses })
            return;
        if (ids.IndexOf(id) is >= 0 and var at)
        {
            ids.RemoveAt(at);
            // The same index goes from all three lists, since an entry's parts are matched by
            // position. The bounds checks allow for lists shorter than the ids.
            if (at < memorials.Count)
                memorials.RemoveAt(at);
            if (at < poses.Count)
                poses.RemoveAt(at);
        }
        else if (ids.Count < LobbyCharacterSelectData.MaxSelectCount)
        {
            // A new student goes last, with her memorial flag on and pose 0.
            ids.Add(id);
            memorials.Add(true);
            poses.Add(0);
        }
        else
        {
            // The choice is full: nothing has changed, so no card needs to hear of it.
            return;
        }
        // Removing one moves all later ones up: without 8, [5, 8, 9] gives 9 the number 2 instead
        // of 3. That is why the message goes to every listening card and not just the touched one.
        ShowCount();
        MessagingSystem.Instance.TriggerMessage(new UILobbyCharacterSelectPopupSelectedMessage());
    }

    private void OnClickOKButton()
    {
        if (SelectData is not { CharacterIds: { Count: > 0 } ids } chosen)
            return;
        // The server is told only when somebody has to leave.
        if (selectStudentsBefore.Exists(id => !ids.Contains(id)))
        {
            // Going from [1, 2] to [2, 3] is sent, because 1 is gone. Going from [1, 2] to [2, 1,
            // 3] is not, as a new order or an addition removes nobody.
            NetworkTaskManager.Send(new ScenarioLobbyStudentChangeNetworkTask
            {
                LobbyStudents = ids,
                LobbyStudentsBefore = selectStudentsBefore,
            });
        }
        UIManager.Instance.Close(this);
        // Only confirmation passes the edited copy on; the cancel and X buttons just close the
        // screen.
        if (UIManager.Instance.Get<UILobby>() is UILobby lobby && lobby != null)
            lobby.ChageSelectCharacters(chosen);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        // The delegate reads the inventory whenever it is called, so it sees the account as it is
        // then, not as it is now.
        AssetHost.OwnedCharacterIds = static () => ZorvAccount.Instance.CharacterInventory.All.Select(static student => student.UniqueId);
        if (!UILobbyService.Record<LobbyCharacterSelectData>().Validate())
            ClientSaveDataRepository.Instance.Load<LobbyCharacterSelectData>();
    }
}

public sealed class LobbyCharacterSelectRow : ScrollViewElement<LobbyCharacterSelectInfo>
{
    [Bind] public UILobbyCharacterSelectPopup_Slot[] slots = [];

    /// <summary>
    /// Slots beyond the row's characters are hidden, as in a last row of 2. A slot is switched on
    /// before it gets its data.
    /// </summary>
    public override void SetData(LobbyCharacterSelectInfo item)
    {
        for (var i = 0; i < slots.Length; i++)
        {
            slots[i].SceneObject.SetActive(i < item.Characters.Length);
            if (i < item.Characters.Length)
                slots[i].SetData(item.Characters[i]);
        }
    }
}

/// <summary>One student with her place in the choice, and how many memories the player has of her.</summary>
public sealed class UILobbyCharacterSelectPopup_Slot : Behaviour
{
    [Bind] public Picture portrait = null!;
    [Bind] public ZorvButton button = null!;
    [Bind] public SceneObject SelectedIndicator = null!;
    [Bind] public Label selectNumberLabel = null!;
    [Bind] public SceneObject memoryExist = null!;
    [Bind] public Label ownedLabel = null!;

    /// <summary>
    /// Null until the first SetData; until then a touch sends nothing and the slot shows no number.
    /// </summary>
    private CharacterObject? characterObject;

    protected override void OnCreate()
    {
        button.onClick.Add(() =>
        {
            if (characterObject != null)
                MessagingSystem.Instance.TriggerMessage(new ClickLobbyCharacterMessage(characterObject.UniqueId));
        });
        // A hidden card listens too, or it could return with an outdated number.
        this.Hear<UILobbyCharacterSelectPopupSelectedMessage>(_ => SetSelectedUI(), evenHidden: true);
    }

    public void SetData(CharacterObject character)
    {
        characterObject = character;
        UIService.SetCharacterParcelTexture(portrait, character.TextureDir, false);
        var memories = ZorvAccount.Instance.GetMemoryLobbyListByCharacterId(character.UniqueId).Count;
        // A student with a place of her own bears the mark before the player owns it: there is something to look for.
        memoryExist.SetActive(memories > 0 || DataManager.Get<MemoryLobbyData>()?.TryGet(character.UniqueId, out var row) == true
            && CharacterData.HasValidProductionStep(row.ProductionStep));
        ownedLabel.Text = memories.ToString(CultureInfo.InvariantCulture);
        SetSelectedUI();
    }

    public void SetSelectedUI()
    {
        // The place is looked up anew each time and not stored, so it can't drift from the choice.
        // It is -1 without a character, without a choice, or when she isn't chosen.
        var place = characterObject == null ? -1 : UILobbyCharacterSelectPopup.SelectData?.CharacterIds?.IndexOf(characterObject.UniqueId)
            ?? -1;
        SelectedIndicator.SetActive(place >= 0);
        // Places count from 0, the numbers shown from 1.
        selectNumberLabel.Text = place < 0 ? "" : (place + 1).ToString(CultureInfo.InvariantCulture);
    }
}
