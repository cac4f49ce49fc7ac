namespace Zorv.Accounts;

/// <summary>Which contents the player may enter yet, and why not.</summary>
public sealed partial class OpenConditionListObject : IAccountPart
{
    private readonly OrderedDictionary<OpenConditionContent, OpenConditionDB> openConditionList = [];

    /// <summary>Screens that one content locks.</summary>
    private readonly Dictionary<string, OpenConditionContent> lockUIList = [];

    /// <summary>Screens that belong to several contents: open by name, locked only for the content that is asked for.</summary>
    private readonly Dictionary<string, List<OpenConditionContent>> lockUIs = [];

    private readonly HashSet<OpenConditionContent> availableContents = [];

    /// <summary>For some contents the server decides.</summary>
    private Dictionary<OpenConditionContent, OpenConditionLockReason> serverStaticOpenConditions = [];

    public IEnumerable<OpenConditionContent> AllConditions => openConditionList.Keys;

    /// <summary>At the end of a login. What the server said until then was said about another state.</summary>
    public void Initialize()
    {
        availableContents.Clear();
        serverStaticOpenConditions = [];
        Refresh();
        NeedToCheckEventHistoryForScenarioMode = true;
        ScenarioModeOpenConditionEvents.Clear();
    }

    /// <summary>Nothing is worked out yet: the account's other parts may still hold the last player's state.</summary>
    public void Forget()
    {
        openConditionList.Clear();
        lockUIs.Clear();
        lockUIList.Clear();
        availableContents.Clear();
        serverStaticOpenConditions = [];
        NeedToCheckEventHistoryForScenarioMode = true;
        ScenarioModeOpenConditionEvents.Clear();
    }

    public void Sync(Dictionary<OpenConditionContent, OpenConditionLockReason> reasons)
    {
        serverStaticOpenConditions = reasons;
        Refresh();
    }

    public void Refresh()
    {
        openConditionList.Clear();
        lockUIs.Clear();
        lockUIList.Clear();
        availableContents.Clear();
        if (DataManager.Get<OpenConditionData>() is not OpenConditionData conditions)
            return;
        var player = new State();
        foreach (var condition in conditions.Conditions)
        {
            openConditionList[condition.ContentType] = condition;
            foreach (var screen in conditions.GetExcel(condition.ContentType)?.GetLockUIArray() ?? [])
                AddLock(screen, condition.ContentType);
            if (player.Check(condition, serverStaticOpenConditions) is { Condition: OpenCondition.Open })
                availableContents.Add(condition.ContentType);
        }
    }

    private void AddLock(string screen, OpenConditionContent content)
    {
        if (lockUIs.TryGetValue(screen, out var contents))
            contents.Add(content);
        else if (lockUIList.TryAdd(screen, content))
            return;
        else if (lockUIList.Remove(screen, out var earlier))
            lockUIs.Add(screen, [earlier, content]);
    }

    /// <summary>None for a content without a rule. Asks anew, so that it may know more than the last refresh.</summary>
    public (OpenCondition Condition, OpenConditionLockReason Reason)? Check(OpenConditionContent content) =>
        openConditionList.TryGetValue(content, out var condition) ? new State().Check(condition, serverStaticOpenConditions) : null;

    public (OpenCondition Condition, OpenConditionLockReason Reason)? Check(string uiName) =>
        lockUIList.TryGetValue(uiName, out var content) ? Check(content) : null;

    /// <summary>As of the last refresh.</summary>
    public bool IsAvailable(OpenConditionContent content) => availableContents.Contains(content);

    public bool IsCampaignStageEmpty(OpenConditionContent content) =>
        !openConditionList.TryGetValue(content, out var condition) || condition.CampaignStageUniqueId == 0;

    /// <summary>Nothing is locked before there is an account to ask about.</summary>
    public bool IsUIOpen(string uiName) => Check(uiName) is null or { Condition: OpenCondition.Open };

    public bool IsUIOpen(string uiName, OpenConditionContent content) =>
        lockUIs.GetValueOrDefault(uiName)?.Contains(content) == true && Check(content) is null or { Condition: OpenCondition.Open };

    public OpenConditionContent GetLockUIContent(string uiName) => lockUIList.GetValueOrDefault(uiName, OpenConditionContent.None);

    /// <summary>What the rules ask of the player, gathered once for all contents.</summary>
    private sealed class State
    {
        private readonly DateTime now = ServerClock.Now;
        private readonly AccountDB? account = ZorvAccount.Instance.AccountInfo.AccountDB;
        private readonly CafeDB? cafe = ZorvAccount.Instance.CafeInfo.myCafeCache;
        private readonly List<CampaignStageHistoryDB> stages =
            [.. ZorvAccount.Instance.CampaignInfo.StageHistoryDBs,
                .. ZorvAccount.Instance.EventContentInfo.SelectMany(static content => content.StageHistoryList)];

        public (OpenCondition Condition, OpenConditionLockReason Reason)? Check(OpenConditionDB condition,
            Dictionary<OpenConditionContent, OpenConditionLockReason> verdicts)
        {
            OpenConditionLockReason reason;
            if (verdicts.ContainsKey(condition.ContentType))
                return (OpenConditionService.Check(condition, verdicts, now, out reason), reason);
            return account == null ? null
                : (OpenConditionService.Check(condition, account, ZorvAccount.Instance.ScenarioHistory.ClearModeDBs, stages, cafe, now,
                    out reason), reason);
        }
    }
}
