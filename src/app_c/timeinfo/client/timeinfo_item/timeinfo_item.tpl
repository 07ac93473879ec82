<div w-class="item">
    <img src="{{(it.imgname || 'richeng_icon_xiuxi') + '_blue'}}" w-class="icon" />
    <div w-class="texts">
        <span w-class="title">{{it.title || '课间休息'}}</span>
        <span w-class="content">{{it.content || '在相应的教室里上课在相应的教室里上课在相应的教室里上课'}}</span>
    </div>
    <span w-class="time">{{(it.timefirst || '08:00') + '—' + (it.timeend || '10:00')}}</span>
</div>
