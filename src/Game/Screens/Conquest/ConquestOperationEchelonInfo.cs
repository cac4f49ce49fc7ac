/*
 * Shows the team that works on one conquest tile and leads to the popup that edits it. SetData
 * keeps the screen and the tile, looks up the saved team or makes an empty one, sets the edit
 * controls and then fills the cards. RefreshCharacterCards and the edit button both work on the
 * team that SetData stored, so SetData has to run before either of them. Members is read back from
 * the cards and therefore follows their last filling.
 */
namespace Zorv.Screens;

/// <summary>The students that work on a base, and the way to choose others.</summary>
public sealed class ConquestOperationEchelonInfo : Behaviour
{
    [Bind] public UICharacterCard[] mainCards = [], supporterCards = [];
    [Bind] public ZorvButton editEchelonButton = null!;
    [Bind] public SceneObject disabledEchelonButton = null!, echelonChangeLock = null!;
    [Bind] public Label disabledEchelonButtonActionLabel = null!, editEchelonButtonCountLabel = null!, echelonChangeLockLabel = null!;

    private UIConquest? uiConquest;
    private ConquestTile tileData = null!;
    private ConquestEchelonDB conquestEchelonDB = null!;

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>
    /// Empty cards drop out here, because OfType skips null.
    /// </summary>
    public IEnumerable<CharacterObject> Members =>
        mainCards.Concat(supporterCards).Select(static card => card.CharacterObject).OfType<CharacterObject>();

    protected override void OnCreate() => editEchelonButton.onClick.Add(OnClickEditEchelon);

    /// <summary>How often a day other students can be sent, and how often it was done; 0 for no end.</summary>
    internal static (int Limit, int Used) Changes =>
        Account.ConquestContentObject.ConquestInfoDB is ConquestInfoDB info
        && DataManager.Need<ConquestData>().TryGetConquestEventExcel(info.EventContentId, out var row)
        ? (row.ManageUnitChange, info.EchelonChangeCount) : default;

    /// <summary>While a base has to be won back, its students can be seen but not changed.</summary>
    public void SetData(UIConquest? screen, ConquestTile tile, bool lockEdit = false)
    {
        uiConquest = screen;
        tileData = tile;
        var known = Account.ConquestContentObject.ConquestEchelonDBs?.Find(team => team.TileUniqueId == tile.TileUniqueId);
        // A team without any students of the player's own still counts as filled when a borrowed
        // one is in it.
        var isEmpty = known?.EchelonDB == null || (known.EchelonDB.AllCharacterServerIds.Count == 0 && known.AssistUseInfo == null);
        // The new record is not added to the account's list here; only the cards and the edit
        // popup get it.
        conquestEchelonDB = !isEmpty ? known! : new()
        {
            EventContentId = Account.ConquestContentObject.ConquestInfoDB?.EventContentId ?? 0,
            Difficulty = screen?.CurrentStageDifficulty ?? StageDifficulty.Normal,
            TileUniqueId = tile.TileUniqueId,
            EchelonDB = new EchelonDB(Account.AccountInfo.AccountServerId),
        };
        var (limit, used) = Changes;
        // A limit of 0 never blocks. With a limit of 3, two changes leave the button open and the
        // third closes it.
        var canEdit = !lockEdit && (limit == 0 || used < limit);
        editEchelonButton.SceneObject.SetActive(canEdit);
        disabledEchelonButton.SetActive(!canEdit);
        var caption = ScreenLooks.Localize(isEmpty ? "UI_CONQUESTMANAGE_UNIT_ADD_BUTTON" : "UI_CONQUESTMANAGE_UNIT_EDIT_BUTTON",
            ConquestWords.Manage(tile));
        editEchelonButton.SetButtonLabel(caption);
        disabledEchelonButtonActionLabel.Text = caption;
        echelonChangeLock.SetActive(lockEdit);
        echelonChangeLockLabel.Text = ScreenLooks.Localize("UI_CONQUESTEROSIONREMOVE_EDIT_IMPOSSIBLE_TEXT", ConquestWords.Sudden(tile));
        // The count stays visible when the limit is used up, so 3 of 3 changes shows 0 left. It is
        // hidden for an empty team, a locked one, or when there is no limit.
        editEchelonButtonCountLabel.SceneObject.SetActive(!lockEdit && !isEmpty && limit != 0);
        editEchelonButtonCountLabel.Text = ScreenLooks.Localize("UI_CONQUESTMANAGE_UNIT_EDIT_INFO_DAILYEDITTIME1_TEXT", limit - used, limit);
        RefreshCharacterCards();
    }

    public void RefreshCharacterCards()
    {
        var team = new EchelonObject(conquestEchelonDB.EchelonDB!).WithAssist(conquestEchelonDB.AssistUseInfo);
        Fill(mainCards, team.MainServerId);
        Fill(supporterCards, team.SupportServerId);
    }

    /// <summary>A student that is gone, or isn't lent any more, leaves her card empty.</summary>
    private static void Fill(UICharacterCard[] cards, long[] students)
    {
        // The loop runs over the cards, so the team has to bring at least as many places as there
        // are cards. A place with id 0 is empty.
        for (var i = 0; i < cards.Length; i++)
        {
            // The player's own students are searched first, and the borrowed ones only when that
            // finds nothing.
            var student = students[i] == 0 ? null : Account.CharacterInventory.Find(students[i]) ?? Account.ClanAssistInventory.FindAssist(students[i]);
            cards[i].DisableAllMark();
            cards[i].SetData(student, false, RewardTag.Default);
            Utility.SetActive(cards[i].AssistMark, student?.AssistDB != null);
        }
    }

    public void OnClickEditEchelon()
    {
        // SetData accepts a null screen; the team is then shown, but a click opens nothing.
        if (uiConquest is UIConquest screen)
            UIManager.Instance.OpenAsync<UIPopup_Conquest_OperationCharEdit>(popup => popup.Initialize(screen, conquestEchelonDB, tileData));
    }
}
