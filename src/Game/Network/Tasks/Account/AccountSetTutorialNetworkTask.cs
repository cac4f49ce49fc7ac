/*
 * Sends the list of completed tutorials and makes it the local one.
 */
namespace Zorv.Network;

/// <summary>Sends all completed tutorials.</summary>
public sealed class AccountSetTutorialNetworkTask : SessionTask<AccountSetTutorialRequest, AccountSetTutorialResponse>
{
    public List<long> TutorialIds { get; set; } = [];

    protected override AccountSetTutorialRequest BuildRequest() => new() { TutorialIds = TutorialIds };

    /// <summary>
    /// It replaces rather than merges: sending only 3 while 1 and 2 are stored leaves just 3.
    /// </summary>
    protected override void Apply(AccountSetTutorialResponse answer) => Account.AccountInfo.TutorialCompletionIds = TutorialIds;
}
