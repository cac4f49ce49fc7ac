/*
 * Lists misplaced furniture in rows of cards and, once the player has agreed, asks the server to
 * remove it from the room. SetData has to come first: it keeps the server ids for the request and
 * cuts the pieces into rows for CafePieceList. Each CafePieceRow then fills its CafePieceCard
 * objects and hides those left over.
 */
namespace Zorv.Screens;

/// <summary>Names pieces that stand in each other's way or half outside the room, and puts them into the bag.</summary>
public sealed class UIPopup_FurnitureRemove : UIBase
{
    private const int ColumnCount = 5;

    [Bind] public CafePieceList pieceList = null!;
    [Bind] public ZorvButton confirmRemove = null!;

    private List<long> serverIds = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmRemove.onClick.Add(() => UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey("Popup_Alert_Cafe_Furniture_RepositionCheck", Remove, null)));
    }

    public void SetData(List<FurnitureVisual> misplaced)
    {
        // ServerId tells the server which placed piece is meant, while UniqueId below only picks
        // the furniture that the card shows. ConvertAll builds a new list, so later changes to
        // misplaced don't reach the request.
        serverIds = misplaced.ConvertAll(static visual => visual.ServerId);
        pieceList.ClearItems();
        pieceList.AddItems(misplaced.Select(static visual => new CafePiece(visual.UniqueId, "")).Chunk(ColumnCount));
        pieceList.ResetScroll();
    }

    private void Remove()
    {
        OnBack();
        // The cafe is looked up when the answer comes, because it may have been closed by then; in
        // that case there are no characters to attach.
        NetworkTaskManager.Send(new CafeRemoveFurnitureNetworkTask { RemovedServerIds = serverIds },
            static _ => UIManager.Instance.GetOpened<UICafe>()?.AttachCharacters());
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        pieceList.AddItems(ZorvAccount.Instance.FurnitureInventory.PlacedFurnitures.Take(7)
            .Select(static piece => new CafePiece(piece.UniqueId, "")).Chunk(ColumnCount));
    }
}

/// <summary>A piece of furniture on a card, with a word below it.</summary>
public sealed record CafePiece(long FurnitureId, string Caption);

/// <summary>Rows of cards.</summary>
public sealed class CafePieceList : ScrollViewController<CafePiece[]>;

public sealed class CafePieceRow : ScrollViewElement<CafePiece[]>
{
    [Bind] public CafePieceCard[] cards = [];

    public override void SetData(CafePiece[] item)
    {
        for (var i = 0; i < cards.Length; i++)
        {
            // A last row can be short: seven pieces make rows of five and two, and the second row
            // hides its cards from index 2 on.
            cards[i].SceneObject.SetActive(i < item.Length);
            if (i < item.Length)
                cards[i].SetData(item[i]);
        }
    }
}

public sealed class CafePieceCard : Behaviour
{
    [Bind] public UISmallParcelCard card = null!;
    [Bind] public SceneObject caption = null!;
    [Bind] public Label captionLabel = null!;

    public void SetData(CafePiece piece)
    {
        card.Init(new ParcelInfo(ParcelType.Furniture, piece.FurnitureId, 0), RewardTag.Default);
        caption.SetActive(piece.Caption != "");
        captionLabel.Text = piece.Caption;
    }
}
