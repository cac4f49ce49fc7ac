namespace Zorv.Accounts;

/// <summary>The stage that was broken off and can be continued.</summary>
public sealed class ContentSaveObject
{
    public bool HasValidContentSaveData { get; private set; }

    public ContentSaveDB? ContentSaveData { get; private set; }

    public EventContentChangeDB? EventContentChangeDB { get; private set; }

    public void SyncContentSaveData(ContentSaveDB? saveData, bool hasValidData, EventContentChangeDB? eventContentChangeDB)
    {
        ContentSaveData = saveData;
        HasValidContentSaveData = hasValidData;
        EventContentChangeDB = eventContentChangeDB;
    }
}
