namespace Zorv.Tables { internal static class NamespaceHolder; }
