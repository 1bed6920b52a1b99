// Each family declares its answers when it is loaded: one line a family, in alphabetical order.
import './region'
import './user'
import './userOperate'
