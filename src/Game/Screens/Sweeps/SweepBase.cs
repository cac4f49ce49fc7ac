namespace Zorv.Screens;

/// <summary>What a sweep of one stage needs: the price of a run, how many can be paid, the checks before it, and the request.</summary>
public abstract class SweepBase(ContentType contentType, long stageId, Action<long> onSweepCountChanged)
{
    private long sweepCount = -1;

    public event Action<long> OnSweepCountChanged = onSweepCountChanged;

    public ContentType ContentType { get; } = contentType;

    public long StageId { get; } = stageId;

    public StageDifficulty Difficulty { get; protected set; } = StageDifficulty.Normal;

    public List<ParcelInfo> ParcelCosts { get; } = [];

    public long MaxSweepCount { get; protected set; }

    /// <summary>Runs of a hard stage today.</summary>
    public virtual long HardStagePlayCount => 0;

    protected static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>Every write looks anew at what can be paid.</summary>
    public long SweepCount
    {
        get => sweepCount;
        set
        {
            RefreshMaxSweepCount();
            sweepCount = Math.Clamp(value, 0, MaxSweepCount);
            OnSweepCountChanged(sweepCount);
        }
    }

    public void Initialize()
    {
        InitCost();
        Refresh();
    }

    /// <summary>After the purse, the bag or the stage's record has changed.</summary>
    public void Refresh()
    {
        RefreshHistory();
        RefreshListItem();
        SweepCount = 1;
    }

    /// <summary>Whether the player has mastered the stage.</summary>
    public abstract bool IsOpen();

    protected abstract void InitCost();

    public abstract void RequestSweep();

    /// <summary>The question before it, for this price.</summary>
    protected abstract string? Question(IReadOnlyList<ParcelInfo> prices);

    protected virtual void RefreshHistory()
    {
    }

    protected virtual void RefreshListItem()
    {
    }

    protected virtual void RefreshMaxSweepCount() => MaxSweepCount = IsOpen() ? GetMaxSweepCount() : 0;

    /// <summary>A run's price after what a monthly product takes off.</summary>
    public long GetReduceAmount(ParcelInfo cost) =>
        Math.Max(0, cost.Amount - Account.CurrencyInfo.GetMonthlyProductReduceAmount(ContentType, StageId, cost));

    /// <summary>What costs nothing can't be swept.</summary>
    public virtual long GetMaxSweepCount()
    {
        var most = long.MaxValue;
        foreach (var cost in ParcelCosts)
            if (GetReduceAmount(cost) is > 0 and var price)
                most = Math.Min(most, Account.GetCurrentAssetCount(cost) / price);
        return most == long.MaxValue ? 0 : most;
    }

    /// <summary>Also for a count of 0, so that the player is told what is missing.</summary>
    public virtual bool CanSweep(Action closeUIAction) =>
        CheckCurrencyIsEnough() && Account.CheckInventoryToEnterAndShowMessage(closeUIAction);

    private bool CheckCurrencyIsEnough()
    {
        if (ParcelCosts.Find(cost =>
            Account.GetCurrentAssetCount(cost) < GetReduceAmount(cost) * Math.Max(1, SweepCount)) is not ParcelInfo missing)
            return true;
        MissingCost.Explain(missing);
        return false;
    }

    public void BeginSweep()
    {
        if (Question([.. ParcelCosts.Select(cost => new ParcelInfo(cost.Key, GetReduceAmount(cost) * SweepCount))]) is string question)
            UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(question, RequestSweep, null));
    }

    protected static string NameOf(ParcelInfo cost) => DataManager.Need<LocalizeEtcData>().GetName(cost);

    protected string? AskOfOne(string key, IReadOnlyList<ParcelInfo> prices) =>
        prices is [var price, ..] ? ScreenLooks.Localize(key, NameOf(price), price.Amount, SweepCount) : null;
}
