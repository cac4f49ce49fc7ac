/*
 * Replaces the local list of completed tutorials with the server's, and lets a present
 * TutorialTask check it unless it is empty.
 */
namespace Zorv.Network;

/// <summary>Fetches the completed tutorials.</summary>
public sealed class AccountGetTutorialNetworkTask : SessionTask<AccountGetTutorialRequest, AccountGetTutorialResponse>
{
    protected override AccountGetTutorialRequest BuildRequest() => new();

    protected override void Apply(AccountGetTutorialResponse answer)
    {
        // A missing list becomes an empty one.
        Account.AccountInfo.TutorialCompletionIds = answer.TutorialIds ?? [];
        if (Account.AccountInfo.TutorialCompletionIds.Count > 0)
            TaskManager.Instance.GetTask<TutorialTask>()?.TutorialCompletionIdsCheck();
    }
}
