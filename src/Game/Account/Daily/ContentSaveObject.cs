/*
 * Keeps the save, its validity flag and the event change as one set that each sync replaces whole,
 * nulls included.
 */
namespace Zorv.Accounts;

/// <summary>The stage that was broken off and can be continued.</summary>
public sealed class ContentSaveObject : IAccountPart
{
    public bool HasValidContentSaveData { get; private set; }

    public ContentSaveDB? ContentSaveData { get; private set; }

    public EventContentChangeDB? EventContentChangeDB { get; private set; }

    public void Forget() => SyncContentSaveData(null, false, null);

    /// <summary>
    /// The flag is the caller's word and isn't derived from whether `saveData` is null.
    /// </summary>
    public void SyncContentSaveData(ContentSaveDB? saveData, bool hasValidData, EventContentChangeDB? eventContentChangeDB)
    {
        ContentSaveData = saveData;
        HasValidContentSaveData = hasValidData;
        EventContentChangeDB = eventContentChangeDB;
    }
}
